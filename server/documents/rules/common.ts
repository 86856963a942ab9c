import type { StoredMap } from '../../../src/backend/Documents';
import { isStoredMap, sameValue } from '../../../src/backend/shared/values';
import type { CollectionName, StoredOf } from '../../../src/records/collections';
import type { CollectionRules, WriteRequest } from '../AccessRules';

/** The rules of one topic. */
export type TopicRules = { readonly [Name in CollectionName]?: CollectionRules<StoredOf<Name>> };

/** For the backend alone. */
export const closed: CollectionRules = { read: () => false, write: () => false };

/** Readable by everybody who is signed in, written by the backend alone. */
export const published: CollectionRules = { read: () => true, write: () => false };

/** Documents named after their player, for that player alone. */
export const ownOnly: CollectionRules = {
  read: ({ id, playerId }) => id === playerId,
  write: ({ id, playerId }) => id === playerId,
};

/** Documents that lie below one that is named after their player, for that player alone. */
export const belowOwn: CollectionRules = {
  read: ({ path, playerId }) => path[1] === playerId,
  write: ({ path, playerId }) => path[1] === playerId,
};

/** Whether the write leaves all fields but these as they were. */
export function changesOnly<Stored>(
  request: WriteRequest<Stored>,
  ...fields: (keyof Stored & string)[]
): boolean {
  const [before, after] = [request.before ?? {}, request.after ?? {}] as [StoredMap, StoredMap];
  const [keys, free] = [new Set([...Object.keys(before), ...Object.keys(after)]), new Set<string>(fields)];
  return [...keys].every((key) => free.has(key) || sameValue(before[key], after[key]));
}

/** Whether maps of one mark a player, such as reactions, change for nobody but the player who writes. */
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

export const isText = (value: unknown, longest: number): value is string =>
  typeof value === 'string' && value.length <= longest;

/** Players who are banned, suspended or waiting for the end of their account meet nobody and say nothing. */
export const isShutOut = (user: StoredMap | undefined): boolean =>
  user?.suspended === true || (isStoredMap(user?.playerBanData) && user.playerBanData.banned === true);
