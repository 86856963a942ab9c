import { createHash } from 'node:crypto';
import { expect, test } from 'vitest';
import { rulesVersion } from '../../../src/backend/shared/protocol';
import { type CollectionName, collections } from '../../../src/records/collections';
import type { FieldTable } from '../../../src/records/shape';
import { closed } from './common';
import { topics } from './index';

/** Returns a line for each stored field, with its limits. */
const listFields = (path: string, table: FieldTable): string[] =>
  Object.entries(table).flatMap(([name, field]) => listField(`${path}.${field.key ?? name}`, field));

const listField = (
  path: string,
  { maxLength, keyPattern, itemField, fields }: FieldTable[string],
): string[] => [
  `${path} ${maxLength} ${keyPattern}`,
  ...(itemField ? listField(`${path}[]`, itemField) : []),
  ...(fields ? listFields(path, fields) : []),
];

test('a new field or limit in what players write raises the version of the rules', () => {
  const names = (Object.keys(collections) as CollectionName[]).filter(
    (name) => topics[name].write !== closed.write,
  );
  const lines = names.flatMap((name) =>
    collections[name].variants.flatMap((table) => listFields(name, table)),
  );
  const fields = createHash('sha256').update(lines.toSorted().join('\n')).digest('hex').slice(0, 8);
  expect(
    { rulesVersion, fields },
    'Documents have other fields or limits now. Raise `rulesVersion` in protocol.ts, then update both values here',
  ).toEqual({ rulesVersion: 3, fields: '3a052309' });
});
