/** Milliseconds by which the backend's clock is ahead of this phone's. */
let ahead = 0;

/**
 * Returns the current time by the backend's clock, in milliseconds since 1970. Use it for every time that is stored,
 * compared or shown, since a phone's own clock may be wrong by days.
 */
export const nowMillis = (): number => Date.now() + ahead;

/**
 * Returns the phone's own time. Only for time spans in which the phone may sleep or the game be closed; measure
 * others with `performance.now()`.
 */
export const phoneMillis = (): number => Date.now();

/** Ignores `NaN`, since older backends don't send their time. */
export function setClockAhead(milliseconds: number): void {
  if (Number.isFinite(milliseconds)) ahead = Math.round(milliseconds);
}
