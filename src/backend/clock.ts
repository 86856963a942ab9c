import { Subject } from 'rxjs';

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

/** Smaller corrections aren't announced. */
const jump = 60_000;
const jumps = new Subject<void>();

/**
 * Emits when `nowMillis()` has jumped: the phone's clock was changed while the game was closed, or just now. Whatever
 * waits for a time, or has asked for documents by time, must do so again.
 */
export const clockJumps = jumps.asObservable();

/** Ignores `NaN`, since older backends don't send their time. */
export function setClockAhead(milliseconds: number): void {
  if (!Number.isFinite(milliseconds)) return;
  const before = ahead;
  ahead = Math.round(milliseconds);
  if (Math.abs(ahead - before) >= jump) jumps.next();
}
