import { expect, test } from 'vitest';
import { ownOnly, published } from '../../server/documents/rules/common';
import { accessRules, refusedWrites } from './accessRules';
import { compositeIndexes } from './compositeIndexes';

test('rules that are known by themselves are told on, all others refuse', () => {
  const odd = { read: () => true, write: () => true };
  const table = { notes: ownOnly, 'notes/copies': { ...odd, read: published.read }, odd };
  const text = accessRules(table);
  expect(text).toContain(
    'match /notes/{id} {\n      allow get, list, create, update, delete: if isPlayer(id);\n    }',
  );
  expect(text).toContain('match /notes/{root}/copies/{id} {\n      allow get, list: if isSignedIn();\n    }');
  expect(text).not.toContain('/odd/');
  expect(refusedWrites(table)).toEqual([
    ['notes/copies', ['create', 'update', 'delete']],
    ['odd', ['get', 'list', 'create', 'update', 'delete']],
  ]);
});

test('queries over several fields get their index', () => {
  expect(compositeIndexes({ 'notes/copies': { together: ['by[] kind -at.time'] } })).toMatchObject({
    indexes: [
      {
        collectionGroup: 'copies',
        fields: [
          { fieldPath: 'by', arrayConfig: 'CONTAINS' },
          { fieldPath: 'kind', order: 'ASCENDING' },
          { fieldPath: 'at.time', order: 'DESCENDING' },
        ],
      },
    ],
  });
});
