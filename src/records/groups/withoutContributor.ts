import type { StoredMap, StoredValue } from '../../backend/Documents';
import { isStoredMap } from '../../backend/shared/values';

function without(map: StoredValue | undefined, playerId: string): StoredMap {
  const { [playerId]: _, ...others } = isStoredMap(map) ? map : {};
  return others;
}

/** Removes a deleted player from a stored quest or race. */
export function withoutContributor(goal: StoredMap, playerId: string): StoredMap | undefined {
  const { playerContribution, result } = goal;
  if (!isStoredMap(playerContribution)) return undefined;
  return {
    ...goal,
    playerContribution: without(playerContribution, playerId),
    ...(isStoredMap(result) && {
      result: { ...result, rewardedPlayers: without(result.rewardedPlayers, playerId) },
    }),
  };
}
