/**
 * When a player who holds a canvas is asked to go on, and how often the group hears that they are there. Times are
 * in milliseconds and count in whole seconds.
 */

export type DrawingTimerWarningState =
  | 'noWarning'
  /** Nothing has been done yet in this turn. */
  | 'startWarning'
  /** Idle after a while, or back from another app. */
  | 'pausedWarning'
  | 'timeExpired';

export interface IdleWatch {
  readonly warningState: DrawingTimerWarningState;
  readonly activeAt: number;
  readonly beatAt: number;
  readonly hasBegun: boolean;
  /** Something was touched since the last heartbeat. */
  readonly isTouched: boolean;
  /** Minutes that the shop and others ask for while they are open. */
  readonly extensions: readonly number[];
}

export interface IdleStep {
  readonly watch: IdleWatch;
  readonly popup?: 'open' | 'close';
  readonly beats?: boolean;
}

export const idleLimit = 60;
/** The warning stands so long. */
export const graceTime = 15;
const beatPause = 30;

const secondsSince = (time: number, now: number): number => Math.trunc((now - time) / 1000);

export const newIdleWatch = (now: number): IdleWatch => ({
  warningState: 'noWarning',
  activeAt: now,
  beatAt: now,
  hasBegun: false,
  isTouched: false,
  extensions: [],
});

const limitOf = ({ extensions }: IdleWatch): number =>
  Math.max(idleLimit, ...extensions.map((minutes) => minutes * 60));

export const touched = (watch: IdleWatch, now: number): IdleWatch => ({
  ...watch,
  warningState: 'noWarning',
  activeAt: now,
  hasBegun: true,
  isTouched: true,
});

export const extended = (watch: IdleWatch, minutes: number, now: number): IdleWatch => ({
  ...watch,
  activeAt: now,
  extensions: [...watch.extensions, minutes],
});

export function restored(watch: IdleWatch, minutes: number, now: number): IdleWatch {
  const index = watch.extensions.indexOf(minutes);
  return { ...watch, activeAt: now, extensions: watch.extensions.filter((_, at) => at !== index) };
}

/** The player has been away, or is back from another app. */
export function lookedAtAgain(watch: IdleWatch, now: number): IdleStep {
  if (secondsSince(watch.activeAt, now) <= limitOf(watch)) return { watch };
  return { watch: { ...watch, warningState: 'pausedWarning', activeAt: now }, popup: 'open' };
}

/** Asked every second while the game is in view. */
export function secondPassed(watch: IdleWatch, now: number): IdleStep {
  const isExtended = watch.extensions.length > 0;
  const beats = secondsSince(watch.beatAt, now) >= beatPause && (isExtended || watch.isTouched);
  const heard = beats ? { ...watch, beatAt: now, isTouched: false } : watch;
  return { ...(isExtended ? lookedAtAgain(heard, now) : warned(heard, now)), beats };
}

function warned(watch: IdleWatch, now: number): IdleStep {
  const { warningState, hasBegun } = watch;
  const overdue = secondsSince(watch.activeAt, now) - idleLimit;
  if (overdue < 0 || warningState === 'timeExpired') return { watch };
  if (warningState === 'noWarning') {
    // The phone has slept meanwhile.
    if (overdue >= graceTime) return lookedAtAgain(watch, now);
    return {
      watch: { ...watch, warningState: hasBegun ? 'pausedWarning' : 'startWarning' },
      popup: 'open',
    };
  }
  if (overdue < graceTime) return { watch };
  const expired = { watch: { ...watch, warningState: 'timeExpired' } } as const;
  return warningState === 'startWarning' ? { ...expired, popup: 'close' } : expired;
}
