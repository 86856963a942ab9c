import { BackendError } from '../../backend/BackendError';

/**
 * What became of a move:
 * - `stored`: the game went on
 * - `movedOn`: the game no longer waits for this move, another device made it for instance
 * - `gone`: a player has deleted the game
 * - `blocked`: one of the players has blocked the other
 * - `outdated`: the rules have changed since this version of the game; the next one can make the same move
 * - `failed`: there is no answer, or the backend failed; the same move may be sent again, and counts once
 */
export type TurnOutcome = 'stored' | 'movedOn' | 'gone' | 'blocked' | 'outdated' | 'failed';

/** Whether the same move may still get through some time. */
export const isMoveKept = (outcome: TurnOutcome): boolean => outcome === 'outdated' || outcome === 'failed';

/**
 * The backend gives `blocked` as the detail of a refusal that has this reason, and `playing` when the player has begun
 * another game with the same opponent.
 */
export function outcomeOfRefusal(error: unknown): Exclude<TurnOutcome, 'stored'> {
  if (!(error instanceof BackendError)) return 'failed';
  if (error.details === 'blocked') return 'blocked';
  if (error.details === 'playing') return 'movedOn';
  return error.code === 'outdated' || error.code === 'permission-denied' ? 'outdated' : 'failed';
}

/** What the player is told when a move did not get through. */
export const turnOutcomeTexts: Readonly<Record<Exclude<TurnOutcome, 'stored'>, string>> = {
  movedOn: 'This game has moved on.',
  gone: 'This game has been deleted.',
  blocked: "You can't play with this player.",
  outdated: 'Your turn is kept. Update the game to send it.',
  failed: 'Something went wrong on the way. Please try again.',
};
