/**
 * What became of a move:
 * - `stored`: the game went on
 * - `movedOn`: the game no longer waits for this move, another device made it for instance
 * - `gone`: a player has deleted the game
 * - `blocked`: one of the players has blocked the other
 * - `failed`: the backend could not be asked; the same move may be tried again
 */
export type TurnOutcome = 'stored' | 'movedOn' | 'gone' | 'blocked' | 'failed';

/** What the player is told when a move did not get through. */
export const turnOutcomeTexts: Readonly<Record<Exclude<TurnOutcome, 'stored'>, string>> = {
  movedOn: 'This game has moved on.',
  gone: 'This game has been deleted.',
  blocked: "You can't play with this player.",
  failed: 'No connection. Please try again.',
};
