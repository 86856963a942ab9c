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
