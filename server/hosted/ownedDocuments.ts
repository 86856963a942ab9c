import type { CollectionPath, DocumentPath } from '../../src/backend/Documents';
import { isId } from '../../src/backend/shared/ids';
import type { Change } from '../documents/Commits';
import { collectionName, type StoredKinds } from '../documents/DocumentStore';
import { ownersOf } from '../documents/OwnerIndex';

/** The project can't look for a player's documents wherever they lie: each player has a list of them. */
export const ownedCollection = (playerId: string): CollectionPath => ['owned', playerId, 'documents'];

export const ownedEntry = (playerId: string, path: string): DocumentPath => [
  ...ownedCollection(playerId),
  encodeURIComponent(path),
];

interface ListChange {
  readonly entry: DocumentPath;
  /** Undefined for a document that isn't the player's any more. */
  readonly path?: string;
}

/** What a change of a document means for the lists of its players. */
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
