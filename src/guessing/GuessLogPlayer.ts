import type { GuessCommand } from '../records/GuessCommand';
import { Disposer, type Release } from '../state/Disposer';

const minGap = 50;
const fastGap = 10;
const resumeWait = 200;
/** Milliseconds. Some recorded pauses are hours long because the guesser was away. */
const maxGap = 10_000;

/** Replays a recorded guess at its original speed. The timer stops while a command is being applied. */
export class GuessLogPlayer {
  private readonly resources = new Disposer();
  private next = 0;
  private stopTimer: Release | undefined;
  private state: 'waiting' | 'playing' | 'applying' | 'paused' = 'waiting';
  private isFast = false;

  constructor(
    private readonly commands: readonly GuessCommand[],
    private readonly apply: (command: GuessCommand) => void | Promise<void>,
    /** Called after the last command. */
    private readonly onEnd: () => void,
    /**
     * Returns the milliseconds for which something else moves on the screen. Recorded pauses may be longer by that
     * much.
     */
    private readonly otherMotionTime: () => number = () => 0,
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

  /** Plays the remaining commands with hardly any pause. */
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
    const longest = maxGap + this.otherMotionTime();
    const gap = this.isFast ? fastGap : Math.min(longest, Math.max(minGap, command?.ctime ?? 0));
    this.stopTimer = this.resources.after(gap + extra, () => this.play(command).catch(reportError));
  }

  private async play(command: GuessCommand | undefined): Promise<void> {
    this.state = 'applying';
    if (!command) return this.onEnd();
    this.next += 1;
    await this.apply(command);
    // `pause` may have been called while the command was applied.
    if (!this.resources.disposed && this.state === 'applying') this.schedule();
  }
}
