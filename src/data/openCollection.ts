import type { Documents } from '../backend/Documents';
import { TypedCollection } from '../backend/TypedCollection';
import { type CollectionName, kindOf, type RecordOf, type StoredOf } from '../records/collections';
import { collectionPath, type ParentIds } from '../records/documentPath';

export type Collection<Name extends CollectionName> = TypedCollection<RecordOf<Name>, StoredOf<Name>>;

/** Opens a collection whose documents are read as records: `openCollection(documents, 'games_v1/chat', gameId)`. */
export function openCollection<Name extends CollectionName>(
  documents: Documents,
  name: Name,
  ...parentIds: ParentIds<Name>
): Collection<Name> {
  return new TypedCollection(documents, collectionPath(name, ...parentIds), kindOf(name));
}
