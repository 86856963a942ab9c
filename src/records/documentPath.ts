import type { CollectionPath, DocumentPath } from '../backend/Documents';
import { checkedId } from '../backend/shared/ids';
import type { CollectionName, StoredOf } from './collections';

/** One id for each collection in the path. */
export type IdsOf<Name extends string> = Name extends `${string}/${infer Rest}`
  ? [id: string, ...IdsOf<Rest>]
  : [id: string];

/** Ids of the documents above the collection. */
export type ParentIds<Name extends string> = Name extends `${string}/${infer Rest}` ? IdsOf<Rest> : [];

/** Returns the path of a document: `documentPath('games_v1/chat', gameId, messageId)`. */
export function documentPath<Name extends CollectionName>(
  name: Name,
  ...ids: IdsOf<Name>
): DocumentPath<StoredOf<Name>> {
  return joined(name, ids);
}

export function collectionPath<Name extends CollectionName>(
  name: Name,
  ...parentIds: ParentIds<Name>
): CollectionPath<StoredOf<Name>> {
  return joined(name, parentIds);
}

const joined = (name: string, ids: readonly string[]) =>
  name.split('/').flatMap((part, at) => (at < ids.length ? [part, checkedId(ids[at]!)] : [part]));
