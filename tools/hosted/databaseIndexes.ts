import type { StoredKinds } from '../../server/documents/DocumentStore.ts';

/** Collections whose documents the project deletes when their time `until` has passed. */
const expiringCollections = ['carried', 'farewells'];
/**
 * Collections that all players write all the time. By itself, the project indexes each of their fields. That costs
 * with every write, and limits the collection to 500 writes per second, since times and versions only grow. So here
 * only those fields have an index that queries need.
 */
const busyCollections = ['games_v1', 'drawings_v3', 'users', 'documents', 'carried'];

const override = (collectionGroup: string, fieldPath: string, indexes: readonly object[] = []) => ({
  collectionGroup,
  fieldPath,
  indexes,
});
const everyWay = [{ order: 'ASCENDING' }, { order: 'DESCENDING' }, { arrayConfig: 'CONTAINS' }].map(
  (index) => ({ ...index, queryScope: 'COLLECTION' }),
);

/** Returns all indexes that the project doesn't create by itself, and the exceptions from those that it does. */
export function databaseIndexes(kinds: StoredKinds): object {
  const indexes = Object.entries(kinds).flatMap(([name, { compositeIndexes = [] }]) =>
    compositeIndexes.map((fields) => ({
      collectionGroup: name.split('/').at(-1),
      queryScope: 'COLLECTION',
      fields: fields.split(' ').map(indexField),
    })),
  );
  const busy = busyCollections.flatMap((name) => [
    override(name, '*'),
    ...(kinds[name]?.indexes ?? []).map((field) => override(name, field.join('.'), everyWay)),
  ]);
  const expiring = expiringCollections.map((name) => ({ ...override(name, 'until'), ttl: true }));
  return { indexes, fieldOverrides: [...busy, ...expiring] };
}

/** `-time` sorts descending, `players[]` is a list that is searched. */
function indexField(text: string): object {
  const fieldPath = text.replace(/^-|\[\]$/g, '');
  if (text.endsWith('[]')) return { fieldPath, arrayConfig: 'CONTAINS' };
  return { fieldPath, order: text.startsWith('-') ? 'DESCENDING' : 'ASCENDING' };
}
