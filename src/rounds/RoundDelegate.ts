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
   * Asked again after `failed`. When the signal comes the player has taken back what was played: what has not
   * been handed over by then must not be. Places without it store nothing round by round.
   */
  store?(played: Played, signal: AbortSignal): Promise<TurnOutcome>;
  /** Lets a move outlive the screen and the game being closed. */
  readonly backup?: RoundBackup<Played>;
  /** Once, when the round is stored, even if the player has left meanwhile. */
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
  /** It is paid for, refused or taken back. */
  forget(): void;
  /** The player has left and no try is under way: what is still kept is finished without them. */
  letGo(): void;
}

/** For places that load something before they lead on. */
export interface GoOnContext {
  /** False when the player has left meanwhile. */
  isWanted(): boolean;
  showLoading(): void;
}
