import type { GuessCommand, GuessMove } from '../records/GuessCommand';
import type { GuessRecord } from '../records/GuessRecord';

/** Collects a turn's moves, each with the time since the one before. */
export class GuessLogRecorder {
  private lastCommandTime: number;
  private total: number;
  /** What was recorded before the game was closed and opened again. */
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

  /** Until `resume` no time passes: nobody wants to watch the guesser being away. */
  pause(): void {
    this.pausedAt ??= this.time;
  }

  resume(): void {
    if (this.pausedAt !== undefined) this.lastCommandTime += Math.floor(this.now()) - this.pausedAt;
    this.pausedAt = undefined;
  }

  /** The artist always sees the whole drawing, so the next move waits for what the guesser skipped. */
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
