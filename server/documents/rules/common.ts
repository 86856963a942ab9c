import type { StoredMap } from '../../../src/backend/Documents';
import { isStoredMap, sameValue } from '../../../src/backend/shared/values';
import type { CollectionName, StoredOf } from '../../../src/records/collections';
import type { CollectionRules, WriteRequest } from '../AccessRules';

/** The access rules of one topic. */
export type TopicRules = { readonly [Name in CollectionName]?: CollectionRules<StoredOf<Name>> };

/** Only for the backend. */
export const closed: CollectionRules = { read: () => false, write: () => false };

/** Readable by all signed-in players, written only by the backend. */
export const published: CollectionRules = { read: () => true, write: closed.write };

/** Most documents of a large collection that players may list at once. The game's own lists are no longer. */
export const maxListed = 10;

/** For documents whose id is the player's: only that player may read and write them. */
export const ownOnly: CollectionRules = {
  read: ({ id, playerId }) => id === playerId,
  write: ({ id, playerId }) => id === playerId,
};

/** For documents below one whose id is the player's: only that player may read and write them. */
export const belowOwn: CollectionRules = {
  read: ({ path, playerId }) => path[1] === playerId,
  write: ({ path, playerId }) => path[1] === playerId,
};

/** True if the write changes only these fields. */
export function changesOnly<Stored>(
  request: WriteRequest<Stored>,
  ...fields: (keyof Stored & string)[]
): boolean {
  const [before, after] = [request.before ?? {}, request.after ?? {}] as [StoredMap, StoredMap];
  const [keys, free] = [new Set([...Object.keys(before), ...Object.keys(after)]), new Set<string>(fields)];
  return [...keys].every((key) => free.has(key) || sameValue(before[key], after[key]));
}

/** For maps with an entry per player, such as reactions: true if the write changes only the player's own entry. */
export function leavesOwnMarks<Stored>(
  { playerId, before, after }: WriteRequest<Stored>,
  ...fields: (keyof Stored & string)[]
): boolean {
  return fields.every((field) => {
    const [old, now] = [before?.[field] ?? {}, after?.[field] ?? {}];
    if (!isStoredMap(old) || !isStoredMap(now)) return false;
    const players = new Set([...Object.keys(old), ...Object.keys(now)]);
    const isLeft = [...players].every((id) => id === playerId || sameValue(old[id], now[id]));
    return isLeft && isText(now[playerId] ?? '', 32);
  });
}

/** True if a stored list has the player's id. */
export const isListed = (ids: unknown, playerId: string): boolean =>
  Array.isArray(ids) && ids.includes(playerId);

export const isText = (value: unknown, longest: number): value is string =>
  typeof value === 'string' && value.length <= longest;

/**
 * True for players who are banned, suspended or waiting for the deletion of their account. They can't be found or
 * matched, and can't write in chats.
 */
export const isHiddenPlayer = (user: StoredMap | undefined): boolean =>
  user?.suspended === true || (isStoredMap(user?.playerBanData) && user.playerBanData.banned === true);
