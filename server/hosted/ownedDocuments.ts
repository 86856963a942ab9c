import type { CollectionPath, DocumentPath } from '../../src/backend/Documents';
import { isId } from '../../src/backend/shared/ids';
import type { Change } from '../documents/Commits';
import { collectionName, type StoredKinds } from '../documents/DocumentStore';
import { ownersOf } from '../documents/OwnerIndex';

/** Lists the paths of all documents of a player, since the project can't search all collections for them. */
export const ownedCollection = (playerId: string): CollectionPath => ['owned', playerId, 'documents'];

export const ownedEntry = (playerId: string, path: string): DocumentPath => [
  ...ownedCollection(playerId),
  encodeURIComponent(path),
];

interface ListChange {
  readonly entry: DocumentPath;
  /** Undefined if the document no longer belongs to the player. */
  readonly path?: string;
}

/** Returns how a document's change affects its players' lists. */
export function listChanges({ path, before, after }: Change, kinds: StoredKinds): ListChange[] {
  const owner = kinds[collectionName(path)]?.owner;
  const [old, now] = [ownersOf(owner, path, before), ownersOf(owner, path, after)].map((players) =>
    players.filter(isId),
  ) as [string[], string[]];
  const entryOf = (playerId: string) => ownedEntry(playerId, path.join('/'));
  return [
    ...old.filter((id) => !now.includes(id)).map((id) => ({ entry: entryOf(id) })),
    ...now.filter((id) => !old.includes(id)).map((id) => ({ entry: entryOf(id), path: path.join('/') })),
  ];
}
