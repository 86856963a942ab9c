import { expect, test } from 'vitest';
import { ownOnly, published } from '../../server/documents/rules/common';
import { rules } from '../../server/documents/rules/index';
import { accessRules, untranslated } from './accessRules';
import { databaseIndexes } from './databaseIndexes';

test('read rights are translated, and only functions may write', () => {
  const odd = { read: () => true, write: () => true };
  const table = { notes: ownOnly, 'notes/copies': { ...odd, read: published.read }, odd };
  const text = accessRules(table);
  expect(text).toContain('match /notes/{id} {\n      allow get, list: if isPlayer(id);\n    }');
  expect(text).toContain('match /notes/{root}/copies/{id} {\n      allow get, list: if isSignedIn();\n    }');
  expect(text).not.toMatch(/odd|write|create|update|delete/);
  expect(untranslated(table)).toEqual(['odd']);
  expect(untranslated(rules)).toEqual([]);
  const game = accessRules(rules);
  expect(game).toMatch(
    /match \/users\/\{id\} \{\s+allow get: if isSignedIn\(\);\s+allow list: if .*limit <= 10\);/,
  );
  expect(game).toMatch(/match \/presence\/\{id\} \{\s+allow get: if isSignedIn\(\);\s+\}/);
});

test('queries over several fields get their index', () => {
  expect(databaseIndexes({ 'notes/copies': { compositeIndexes: ['by[] kind -at.time'] } })).toMatchObject({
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

test('busy collections have no other indexes than those of their queries', () => {
  const { fieldOverrides } = databaseIndexes({ users: { indexes: [['name']] } }) as {
    fieldOverrides: Array<{ collectionGroup: string; fieldPath: string; indexes: object[] }>;
  };
  const users = fieldOverrides.filter(({ collectionGroup }) => collectionGroup === 'users');
  expect(users.map(({ fieldPath, indexes }) => [fieldPath, indexes.length])).toEqual([
    ['*', 0],
    ['name', 3],
  ]);
});
