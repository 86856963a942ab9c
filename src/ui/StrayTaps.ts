interface Tap {
  /** Milliseconds. */
  readonly time: number;
  readonly x: number;
  readonly y: number;
  /** The page or popup that was tapped. */
  readonly place: unknown;
}

/** Two taps within this time (milliseconds) and distance (pixels) count as a double tap. */
const maxPause = 500;
const farthest = 30;

/**
 * Detects the second tap of a quick double tap when a new page or popup has opened in between. It was meant for what
 * lay there before, not for a button that has just appeared under the finger.
 */
export class StrayTaps {
  private last: Tap | undefined;
  private forgetting: ReturnType<typeof setTimeout> | undefined;

  isStray(tap: Tap): boolean {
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
