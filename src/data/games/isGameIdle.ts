import { nowMillis } from '../../backend/clock';
import { day } from '../../state/durations';
import type { GameModel } from './GameModel';

/**
 * Days that a game may wait for the opponent before it counts as idle. Games with a longer best streak may wait
 * longer.
 */
const idleDaysByStreak = [
  { bestStreak: 0, days: 5 },
  { bestStreak: 5, days: 7 },
  { bestStreak: 9, days: 14 },
] as const;

/** Returns true if the game has waited for the opponent for so long that archiving it should be offered. */
export function isGameIdle(model: GameModel, now = nowMillis()): boolean {
  const { game } = model;
  if (!game || model.isMyTurn || model.isGameArchivedByMe) return false;
  const allowed = idleDaysByStreak.find(({ bestStreak }) => game.maxStreak <= bestStreak);
  return allowed !== undefined && now - game.updatedAt.toMillis() >= allowed.days * day;
}
