import levels from '../../../assets/data/progression_config.json' with { type: 'json' };
import type { StoredMap } from '../../../src/backend/Documents';
import { sameValue } from '../../../src/backend/shared/values';
import { LevelRewardTable } from '../../../src/data/progression/LevelRewardTable';
import type { StoredOf } from '../../../src/records/collections';
import { documentPath } from '../../../src/records/documentPath';
import type { WriteRequest } from '../AccessRules';

const table = LevelRewardTable.fromJson(levels);

const mapAt = (map: StoredMap | undefined, key: string) => (map?.[key] ?? undefined) as StoredMap | undefined;

/**
 * True if the write also completes the player's current level. A phone that doesn't know about the last level-up yet
 * completes the previous level again; that is refused, together with its reward.
 */
export function completesLevel({ playerId, before, getAfter }: WriteRequest<StoredOf<'users'>>): boolean {
  if (table.threshold(Number(before?.level ?? 0)) <= 0) return false;
  const progress = mapAt(
    mapAt(getAfter(documentPath('private_user', playerId)), 'featureData'),
    'playerProgress',
  );
  return mapAt(progress, 'levelStats')?.[String(before?.level ?? 0)] !== undefined;
}

/** True if title and badge are unchanged, or among the rewards for the player's levels. */
export function hasEarnedShown({ before, after }: WriteRequest<StoredOf<'users'>>): boolean {
  const prizes = table.levels.slice(0, Number(after?.level ?? 0)).map(({ reward }) => reward);
  return (['title', 'badge'] as const).every(
    (field) =>
      sameValue(before?.[field] ?? null, after?.[field] ?? null) ||
      prizes.some((prize) => prize[field] === String(after?.[field])),
  );
}
