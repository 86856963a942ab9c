import { BackendError } from '../../backend/BackendError';

/**
 * Result of a move:
 * - `stored`: the move is saved
 * - `movedOn`: the game no longer waits for this move, e.g. because another device has made it
 * - `gone`: a player has deleted the game
 * - `blocked`: one player has blocked the other
 * - `outdated`: the backend's rules are newer than this app; after an update the move can be sent again
 * - `failed`: no response yet, or an error in the backend; the move can be sent again and counts once
 */
export type TurnOutcome = 'stored' | 'movedOn' | 'gone' | 'blocked' | 'outdated' | 'failed';

/** Returns true if the move can be sent again later. */
export const isMoveSaved = (outcome: TurnOutcome): boolean => outcome === 'outdated' || outcome === 'failed';

/**
 * Translates the backend's error. Its details are `blocked` if a player has blocked the other, and `playing` if the
 * player has another game with this opponent.
 */
export function outcomeOfRefusal(error: unknown): Exclude<TurnOutcome, 'stored'> {
  if (!(error instanceof BackendError)) return 'failed';
  if (error.details === 'blocked') return 'blocked';
  if (error.details === 'playing') return 'movedOn';
  return error.code === 'outdated' || error.code === 'permission-denied' ? 'outdated' : 'failed';
}

/** Messages for the player when a move wasn't saved. */
export const turnOutcomeTexts: Readonly<Record<Exclude<TurnOutcome, 'stored'>, string>> = {
  movedOn: 'This game has moved on.',
  gone: 'This game has been deleted.',
  blocked: "You can't play with this player.",
  outdated: 'Your turn is kept. Update the game to send it.',
  failed: "Your turn hasn't arrived yet. Your connection may be slow.",
};
