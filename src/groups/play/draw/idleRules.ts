/**
 * Rules for players who have a canvas but don't draw: when they are warned, and how often a heartbeat is sent to the
 * group. Points in time are in milliseconds; only whole seconds count.
 */

type DrawingTimerWarningState =
  | 'noWarning'
  /** The player hasn't done anything in this turn. */
  | 'startWarning'
  /** The player has stopped, or comes back from another app. */
  | 'pausedWarning'
  | 'timeExpired';

export interface IdleWatch {
  readonly warningState: DrawingTimerWarningState;
  readonly activeAt: number;
  readonly beatAt: number;
  readonly hasBegun: boolean;
  /** True if the player has touched the screen since the last heartbeat. */
  readonly isTouched: boolean;
  /** Longer idle limits in minutes, set by the shop and other pages while they are open. The longest one counts. */
  readonly extensions: readonly number[];
}

export interface IdleStep {
  readonly watch: IdleWatch;
  readonly popup?: 'open' | 'close';
  readonly beats?: boolean;
}

const idleLimit = 60;
/** Seconds for which the warning shows before the turn expires. */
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

/** Called when the player comes back from another app or page. */
export function lookedAtAgain(watch: IdleWatch, now: number): IdleStep {
  if (secondsSince(watch.activeAt, now) <= limitOf(watch)) return { watch };
  return { watch: { ...watch, warningState: 'pausedWarning', activeAt: now }, popup: 'open' };
}

/** Called every second while the game is in the foreground. */
export function secondPassed(watch: IdleWatch, now: number): IdleStep {
  const isExtended = watch.extensions.length > 0;
  // The last one lies in the future after the phone's clock was set back.
  const isDue = Math.abs(secondsSince(watch.beatAt, now)) >= beatPause;
  const beats = isDue && (isExtended || watch.isTouched);
  const heard = beats ? { ...watch, beatAt: now, isTouched: false } : watch;
  return { ...(isExtended ? lookedAtAgain(heard, now) : warnIfIdle(heard, now)), beats };
}

function warnIfIdle(watch: IdleWatch, now: number): IdleStep {
  const { warningState, hasBegun } = watch;
  const overdue = secondsSince(watch.activeAt, now) - idleLimit;
  if (overdue < 0 || warningState === 'timeExpired') return { watch };
  if (warningState === 'noWarning') {
    // The phone was asleep, so the player has had no chance to see a warning.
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
