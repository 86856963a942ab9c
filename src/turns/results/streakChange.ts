import { streakAfter } from '../../data/games/streakRules';
import type { GuessRecord } from '../../records/GuessRecord';

export interface StreakChange {
  readonly before: number;
  readonly after: number;
}

/** Returns the streak before and after a guess. Computed from the record, since the game itself may have moved on. */
export function streakChange({ result }: GuessRecord): StreakChange {
  const before = result?.previousStreak ?? 0;
  return { before, after: streakAfter(before, result?.guessed ?? false) };
}

/**
 * Returns the streak that a right guess has led to, for the artist who watches it later. In a random match both guess
 * at once: the artist, who may have extended the streak since then, doesn't see it shrink.
 */
export function watchedStreak(record: GuessRecord, streakNow: number): StreakChange {
  const { before, after } = streakChange(record);
  return { before, after: Math.max(after, streakNow) };
}
