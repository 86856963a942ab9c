import type { StoredKinds } from '../../server/documents/DocumentStore.ts';

/** What the functions need for a while only. */
const passing = ['carried', 'farewells'];
const forgotten = (collectionGroup: string) => ({
  collectionGroup,
  fieldPath: 'until',
  ttl: true,
  indexes: [],
});

/** Single fields are indexed by the project itself. */
export function compositeIndexes(kinds: StoredKinds): object {
  const indexes = Object.entries(kinds).flatMap(([name, { compositeIndexes: own = [] }]) =>
    own.map((fields) => ({
      collectionGroup: name.split('/').at(-1),
      queryScope: 'COLLECTION',
      fields: fields.split(' ').map(indexField),
    })),
  );
  return { indexes, fieldOverrides: passing.map(forgotten) };
}

/** `-time` falls, `players[]` is a list that is searched. */
function indexField(text: string): object {
  const fieldPath = text.replace(/^-|\[\]$/g, '');
  if (text.endsWith('[]')) return { fieldPath, arrayConfig: 'CONTAINS' };
  return { fieldPath, order: text.startsWith('-') ? 'DESCENDING' : 'ASCENDING' };
}
