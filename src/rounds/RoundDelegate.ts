import type { TurnOutcome } from '../data/games/TurnOutcome';

/**
 * What a round is played for: a game of two, a group's canvas, an event, the practice game.
 *
 * `GuessRound` and `DrawRound` handle board, replay, tools, boosts, praise and time, but know nothing about games,
 * groups or events. For a new setting write one class that implements `GuessRoundDelegate` or `DrawRoundDelegate` and
 * builds its round with `this`: `store` sends the result, `settle` returns the state that the screen shows then, `goOn`
 * opens the next screen. Add rewards to the write in `store`: then they can't be lost or count twice, whenever the game
 * is closed and whatever arrives twice. Anything else that the setting needs, such as a clock, an idle timer or
 * news about other players, belongs into that class too: it subscribes to the round's `events` and `changes` and adds
 * events of its own, for example to pause, resume or end the round. Its page puts `GuessBoard` or `DrawScreenBody`
 * below its own header.
 */
export interface RoundDelegate<Played, Result extends RoundResult> {
  /**
   * Called again after `failed`. The signal aborts when the player withdraws the result: nothing may be sent after
   * that. Delegates without this function store nothing after each round.
   */
  store?(played: Played, signal: AbortSignal): Promise<TurnOutcome>;
  /** Saves the result on the phone, so that it is sent even if the game is closed. */
  readonly backup?: RoundBackup<Played>;
  /** Called once when the round is stored, even if the player has left the screen. */
  settle(played: Played): Result | Promise<Result>;
  goOn?(context: GoOnContext): void | Promise<void>;
}

/** The state in which a round ends. Its screen shows the result. */
export interface RoundResult {
  readonly type: string;
}

export interface RoundBackup<Played> {
  /** Called before each attempt to store the result. */
  save(played: Played): void;
  /** Called when the result has been paid for, refused or withdrawn. */
  remove(): void;
  /** Called when the screen is closed and no request is running. Sends what is still saved in the background. */
  sendInBackground(): void;
}

/** For delegates that load something before they open the next screen. */
export interface GoOnContext {
  /** False if the player has left in the meantime. */
  isWanted(): boolean;
  showLoading(): void;
}
