import type { GuessCommand } from '../records/GuessCommand';
import { Disposer, type Release } from '../state/Disposer';

const minGap = 50;
const fastGap = 10;
const resumeWait = 200;
/** Records can hold hours in which the guesser was away. */
const maxGap = 10_000;

/** Plays a recorded guess in the time that it took. There is one timer, and none while a command is in hand. */
export class GuessLogPlayer {
  private readonly resources = new Disposer();
  private next = 0;
  private stopTimer: Release | undefined;
  private state: 'waiting' | 'playing' | 'applying' | 'paused' = 'waiting';
  private isFast = false;

  constructor(
    private readonly commands: readonly GuessCommand[],
    private readonly apply: (command: GuessCommand) => void | Promise<void>,
    /** There is nothing more to play. */
    private readonly onEnd: () => void,
    /** For so many milliseconds there is something else to watch. */
    private readonly busyFor: () => number = () => 0,
  ) {}

  start(): void {
    if (this.state === 'waiting') this.schedule();
  }

  pause(): void {
    if (this.state === 'waiting') return;
    this.stopTimer?.();
    this.state = 'paused';
  }

  resume(): void {
    if (this.state === 'paused') this.schedule(resumeWait);
  }

  /** Every command that is left follows almost at once. */
  fastForward(): void {
    this.isFast = true;
    if (this.state === 'playing') this.schedule();
  }

  close(): void {
    this.resources.dispose();
  }

  private schedule(extra = 0): void {
    this.stopTimer?.();
    this.state = 'playing';
    const command = this.commands[this.next];
    const longest = maxGap + this.busyFor();
    const gap = this.isFast ? fastGap : Math.min(longest, Math.max(minGap, command?.ctime ?? 0));
    this.stopTimer = this.resources.after(gap + extra, () => this.play(command).catch(reportError));
  }

  private async play(command: GuessCommand | undefined): Promise<void> {
    this.state = 'applying';
    if (!command) return this.onEnd();
    this.next += 1;
    await this.apply(command);
    // A pause may have come meanwhile.
    if (!this.resources.disposed && this.state === 'applying') this.schedule();
  }
}
