interface Tap {
  /** Milliseconds. */
  readonly time: number;
  readonly x: number;
  readonly y: number;
  /** The page or popup that was tapped. */
  readonly place: unknown;
  /** When that has appeared, in milliseconds. */
  readonly appearedAt: number;
}

/** Two taps within this time (milliseconds) and distance (pixels) count as a double tap. */
const maxPause = 500;
const farthest = 30;

/**
 * Detects taps that were meant for what lay there before, not for a page or popup that has just appeared under the
 * finger.
 */
export class StrayTaps {
  /** When fingers touched the screen for the next taps. Those by screen readers have no touch before them. */
  private touches: number[] = [];
  private last: Tap | undefined;
  private forgetting: ReturnType<typeof setTimeout> | undefined;

  noteTouch(time: number): void {
    this.touches.push(time);
  }

  isStray(tap: Tap): boolean {
    // Each of them remembers the tap.
    const [isEarly, isRepeated] = [this.isEarly(tap), this.isRepeated(tap)];
    return isEarly || isRepeated;
  }

  /** A busy phone may handle a touch only after another page has opened, and the tap only after the next touch. */
  private isEarly({ time, appearedAt }: Tap): boolean {
    const touchedAt = this.touches.findLast((touch) => touch <= time) ?? time;
    this.touches = this.touches.filter((touch) => touch > time);
    return appearedAt > touchedAt;
  }

  /** True for the second tap of a quick double tap when a new page or popup has opened in between. */
  private isRepeated(tap: Tap): boolean {
    const { last } = this;
    const isRepeated =
      last !== undefined &&
      tap.time - last.time < maxPause &&
      Math.hypot(tap.x - last.x, tap.y - last.y) < farthest;
    // A third tap still belongs to the page or popup of the first one.
    this.last = isRepeated ? { ...tap, place: last.place } : tap;
    // Releases the element, which would otherwise stay in memory after its page has closed.
    clearTimeout(this.forgetting);
    this.forgetting = setTimeout(() => {
      this.last = undefined;
    }, maxPause);
    return isRepeated && tap.place !== last.place;
  }
}
