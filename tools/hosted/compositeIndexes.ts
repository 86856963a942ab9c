import type { StoredKinds } from '../../server/documents/DocumentStore.ts';

/** Collections whose documents the project deletes when their time `until` has passed. */
const expiringCollections = ['carried', 'farewells'];
const expiryOverride = (collectionGroup: string) => ({
  collectionGroup,
  fieldPath: 'until',
  ttl: true,
  indexes: [],
});

/** Returns the indexes over several fields. The project indexes single fields by itself. */
export function compositeIndexes(kinds: StoredKinds): object {
  const indexes = Object.entries(kinds).flatMap(([name, { compositeIndexes: own = [] }]) =>
    own.map((fields) => ({
      collectionGroup: name.split('/').at(-1),
      queryScope: 'COLLECTION',
      fields: fields.split(' ').map(indexField),
    })),
  );
  return { indexes, fieldOverrides: expiringCollections.map(expiryOverride) };
}

/** `-time` sorts descending, `players[]` is a list that is searched. */
function indexField(text: string): object {
  const fieldPath = text.replace(/^-|\[\]$/g, '');
  if (text.endsWith('[]')) return { fieldPath, arrayConfig: 'CONTAINS' };
  return { fieldPath, order: text.startsWith('-') ? 'DESCENDING' : 'ASCENDING' };
}
