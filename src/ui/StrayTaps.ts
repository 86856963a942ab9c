interface Tap {
  /** Milliseconds. */
  readonly time: number;
  readonly x: number;
  readonly y: number;
  /** The page or popup that got it. */
  readonly place: unknown;
}

/** The second of two quick taps comes at most this much later, and this near to the first. */
const maxPause = 500;
const farthest = 30;

/**
 * Knows the taps of an impatient finger: the second of two at one spot was meant for what lay there before, not
 * for the page or popup that has come up since.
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
    // A third tap is still about the first place.
    this.last = isRepeated ? { ...tap, place: last.place } : tap;
    // What was tapped last must not stay in memory after it has closed.
    clearTimeout(this.forgetting);
    this.forgetting = setTimeout(() => {
      this.last = undefined;
    }, maxPause);
    return isRepeated && tap.place !== last.place;
  }
}
