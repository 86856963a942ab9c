import type { GuessCommand, GuessMove } from '../records/GuessCommand';
import type { GuessRecord } from '../records/GuessRecord';

/** Records the moves of a guess, each with the time since the previous one. */
export class GuessLogRecorder {
  private lastCommandTime: number;
  private total: number;
  /** Milliseconds recorded before the game was last closed. */
  private readonly earlier: number;
  private skippedReplay = 0;
  private pausedAt: number | undefined;

  constructor(
    readonly record: GuessRecord,
    private readonly now: () => number = () => performance.now(),
  ) {
    this.lastCommandTime = Math.floor(now());
    this.earlier = record.commands.reduce((sum, { ctime }) => sum + ctime, 0);
    this.total = this.earlier;
  }

  recordMove(move: GuessMove): void {
    this.recordGuessCommand({ ...move, ctime: this.nextCommandDelay() });
  }

  /** Stops the clock until `resume`, so that the replay doesn't show the guesser's absence. */
  pause(): void {
    this.pausedAt ??= this.time;
  }

  resume(): void {
    if (this.pausedAt !== undefined) this.lastCommandTime += Math.floor(this.now()) - this.pausedAt;
    this.pausedAt = undefined;
  }

  /**
   * Adds the skipped part of the drawing's replay to the next move's time, since the artist's replay always shows the
   * whole drawing.
   */
  creditSkippedReplay(milliseconds: number): void {
    this.skippedReplay = Math.max(0, milliseconds - this.earlier);
  }

  setGuessResult(guessed: boolean, previousStreak: number): void {
    this.record.result = { guessed, previousStreak, guessTime: this.total };
  }

  private nextCommandDelay(): number {
    const delay = this.time - this.lastCommandTime + this.skippedReplay;
    this.skippedReplay = 0;
    return delay;
  }

  private recordGuessCommand(command: GuessCommand): void {
    this.record.commands.push(command);
    this.total += command.ctime;
    this.lastCommandTime = this.time;
  }

  private get time(): number {
    return this.pausedAt ?? Math.floor(this.now());
  }
}
