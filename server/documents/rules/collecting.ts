import type { StoredMap, StoredValue } from '../../../src/backend/Documents';
import { sameValue } from '../../../src/backend/shared/values';
import { Timestamp } from '../../../src/backend/Timestamp';
import type { StoredOf } from '../../../src/records/collections';
import { documentPath } from '../../../src/records/documentPath';
import type { WriteRequest } from '../AccessRules';

/**
 * Players may mark their own reward of a quest or race as collected, in the same write that adds it to their
 * inventory. Works only once, with any number of phones, and only before the reward expires.
 */
function mayCollect(
  { playerId, before, after, now }: WriteRequest,
  reward: StoredValue | undefined,
): boolean {
  const result = before?.result as StoredMap | null | undefined;
  const players = result?.rewardedPlayers as StoredMap | undefined;
  const expiry = (reward as StoredMap | null | undefined)?.expireAt;
  if (!after || players?.[playerId] !== false || !(expiry instanceof Timestamp)) return false;
  const collected = { ...result, rewardedPlayers: { ...players, [playerId]: true } };
  return now.compare(expiry) < 0 && sameValue(after, { ...before, result: collected });
}

export const mayCollectQuest = (request: WriteRequest<StoredOf<'groups/quest'>>): boolean =>
  mayCollect(request, (request.before?.result as StoredMap | null | undefined)?.playerReward);

export const mayCollectRace = (request: WriteRequest<StoredOf<'groups/weeklyRace'>>): boolean => {
  const { path, id, playerId, getBefore } = request;
  return mayCollect(
    request,
    getBefore(documentPath('groups/weeklyRace/rewards', path[1]!, id, playerId))?.data,
  );
};
