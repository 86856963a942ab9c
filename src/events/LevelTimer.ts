import { BehaviorSubject } from 'rxjs';
import {
  type Countdown,
  secondsOf,
  startedCountdown,
  stoppedCountdown,
  timeLeft,
} from '../data/events/eventRules';
import { delayed } from '../state/waits';

export interface LevelTimerValue {
  readonly seconds: number;
  readonly isRunning: boolean;
}

/** Counts down the seconds of a level. Measures the time and doesn't count ticks, which come late on a busy phone. */
export class LevelTimer {
  readonly values: BehaviorSubject<LevelTimerValue>;
  private countdown: Countdown;
  private stopTick = () => {};

  constructor(
    seconds: number,
    private readonly onTimeUp: () => void,
  ) {
    this.countdown = { left: 1000 * seconds };
    this.values = new BehaviorSubject<LevelTimerValue>({ seconds, isRunning: false });
  }

  get seconds(): number {
    return secondsOf(timeLeft(this.countdown, performance.now()));
  }

  run(): void {
    if (this.countdown.since !== undefined) return;
    this.countdown = startedCountdown(this.countdown, performance.now());
    this.tick();
  }

  pause(): void {
    if (this.countdown.since === undefined) return;
    this.stopTick();
    this.countdown = stoppedCountdown(this.countdown, performance.now());
    this.publish();
  }

  /** Replaces the time left. */
  reset(seconds: number): void {
    this.stopTick();
    this.countdown = { left: 1000 * seconds };
    this.publish();
  }

  close(): void {
    this.stopTick();
    this.values.complete();
  }

  private tick(): void {
    const left = timeLeft(this.countdown, performance.now());
    if (left <= 0) {
      this.pause();
      this.onTimeUp();
      return;
    }
    this.publish();
    this.stopTick = delayed((left % 1000) + 1, () => this.tick());
  }

  private publish(): void {
    this.values.next({ seconds: this.seconds, isRunning: this.countdown.since !== undefined });
  }
}
