import type { StoredMap } from '../../../src/backend/Documents';
import type { WriteRequest } from '../AccessRules';

const mapAt = (map: StoredMap | undefined, key: string) => (map?.[key] ?? undefined) as StoredMap | undefined;

/**
 * A player rises by completing the level that they are at. A phone that has not heard of the last step yet
 * completes the level before once more: that is refused, with the reward that it would have brought.
 */
export function completesLevel({ playerId, before, getAfter }: WriteRequest): boolean {
  const progress = mapAt(mapAt(getAfter(['private_user', playerId]), 'featureData'), 'playerProgress');
  return mapAt(progress, 'levelStats')?.[String(before?.level ?? 0)] !== undefined;
}
