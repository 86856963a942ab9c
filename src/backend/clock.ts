/** How far the backend's clock is ahead of this phone's, in milliseconds. */
let ahead = 0;

/**
 * Now, in milliseconds since 1970, by the backend's clock. Every time that is stored, compared or shown goes by it:
 * a phone's own clock may be wrong by days.
 */
export const nowMillis = (): number => Date.now() + ahead;

/**
 * The phone's own clock, for spans in which the phone may sleep or the game be closed. Others are measured with
 * `performance.now()`.
 */
export const phoneMillis = (): number => Date.now();

/** An older backend doesn't tell: then it stays as it is. */
export function setClockAhead(milliseconds: number): void {
  if (Number.isFinite(milliseconds)) ahead = Math.round(milliseconds);
}
