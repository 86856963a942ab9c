import type { TurnOutcome } from '../data/games/TurnOutcome';

/**
 * What a round is played for: a game of two, a group's canvas, an event, the practice game.
 *
 * `GuessRound` and `DrawRound` know board, replay, tools, boosts, praise and time, and nothing of all that. A new
 * setting writes one class that implements `GuessRoundDelegate` or `DrawRoundDelegate` and builds its round with
 * `this`: `store` hands over what was played, `settle` pays for it and returns the state that the screen shows then,
 * `goOn` leads on. What only this setting has, such as a clock, a watch for idle players or news of what others did,
 * stays in that class too: it follows the round's `events` and `changes` and adds events of its own, pause, resume and
 * the end included. Its page puts `GuessBoard` or `DrawScreenBody` below its own header.
 */
export interface RoundDelegate<Played, Result extends RoundResult> {
  /**
   * Called again after `failed`. The signal aborts when the player takes back what was played: nothing may be sent
   * after that. Delegates without this function store nothing after each round.
   */
  store?(played: Played, signal: AbortSignal): Promise<TurnOutcome>;
  /** Lets a move outlive the screen and the game being closed. */
  readonly backup?: RoundBackup<Played>;
  /** Called once when the round is stored, even if the player has left the screen. */
  settle(played: Played): Result | Promise<Result>;
  goOn?(context: GoOnContext): void | Promise<void>;
}

/** The state in which a round ends. */
export interface RoundResult {
  readonly type: string;
}

export interface RoundBackup<Played> {
  /** Before each try to store it. */
  keep(played: Played): void;
  /** Called when the move has been paid for, refused or taken back. */
  forget(): void;
  /** Called when the screen is closed and no request is running. Sends what is still saved in the background. */
  letGo(): void;
}

/** For delegates that load something before they open the next screen. */
export interface GoOnContext {
  /** False when the player has left meanwhile. */
  isWanted(): boolean;
  showLoading(): void;
}
