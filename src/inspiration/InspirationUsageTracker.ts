import { BehaviorSubject } from 'rxjs';
import { Disposer, type Release } from '../state/Disposer';

const nudgePause = 7000;
const nudgeTime = 2000;
const firstNudge = 3000;
const tipPause = 5000;

/** Decides when the owl on the drawing screen asks for attention, and when a tip shows. */
export class InspirationUsageTracker {
  readonly nudging = new BehaviorSubject(false);
  private readonly resources = new Disposer();
  private stopNudge: Release = () => {};
  private stopTip: Release = () => {};
  private tipShown = false;

  /** Called when there are pictures for the word. */
  welcome(): void {
    this.stopInspirationNudge();
    this.stopNudge = this.resources.after(firstNudge, () => {
      this.pulseInspirationNudge();
      this.stopNudge = this.resources.after(nudgeTime, () => this.startInspirationNudge());
    });
  }

  startInspirationNudge(): void {
    this.stopInspirationNudge();
    this.stopNudge = this.resources.every(nudgePause, () => this.pulseInspirationNudge());
  }

  stopInspirationNudge(): void {
    this.stopNudge();
  }

  /** Shows a tip after a while, unless the player begins sooner. At most one for each screen. */
  scheduleTip(show: () => void): void {
    this.cancelTip();
    if (this.tipShown) return;
    this.stopTip = this.resources.after(tipPause, () => {
      this.tipShown = true;
      show();
    });
  }

  cancelTip(): void {
    this.stopTip();
  }

  close(): void {
    this.resources.dispose();
  }

  private pulseInspirationNudge(): void {
    this.nudging.next(true);
    this.resources.after(nudgeTime, () => this.nudging.next(false));
  }
}
