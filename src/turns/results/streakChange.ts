import { streakAfter } from '../../data/games/streakRules';
import type { GuessRecord } from '../../records/GuessRecord';

export interface StreakChange {
  readonly before: number;
  readonly after: number;
}

/** What a guess did to the streak. The game itself may have gone on since. */
export function streakChange({ result }: GuessRecord): StreakChange {
  const before = result?.previousStreak ?? 0;
  return { before, after: streakAfter(before, result?.guessed ?? false) };
}
