import type { Timestamp } from '../../backend/Timestamp';
import type { EventEntry, EventPlayerProgress, EventRecord } from '../../records/events/EventRecord';
import type { RewardContents } from '../../records/RewardContents';

/** Newcomers are left in peace. */
export const firstEventLevel = 3;

type Span = Pick<EventRecord, 'start' | 'end'>;

export const isUpcoming = ({ start }: Span, now: Timestamp): boolean => start.compare(now) > 0;
export const isLive = ({ start, end }: Span, now: Timestamp): boolean =>
  start.compare(now) <= 0 && end.compare(now) > 0;

export const isFinished = ({ event, progress }: Pick<EventEntry, 'event' | 'progress'>): boolean =>
  progress.level >= event.data.levelCount;

/** What is new comes first, then what is under way, what is over for the player, and what is still to come. */
export function orderEvents(entries: readonly EventEntry[], now: Timestamp): EventEntry[] {
  const groups: readonly ((entry: EventEntry) => boolean)[] = [
    (entry) => isLive(entry.event, now) && !entry.isStarted,
    (entry) => isLive(entry.event, now) && entry.isStarted && !isFinished(entry),
    (entry) => isLive(entry.event, now) && isFinished(entry),
    (entry) => isUpcoming(entry.event, now),
  ];
  const byEnd = [...entries].sort((one, other) => one.event.end.compare(other.event.end));
  return [...new Set(groups.flatMap((belongs) => byEnd.filter(belongs)))];
}

/** A level's countdown. Times are milliseconds of a steady clock. */
export interface Countdown {
  readonly left: number;
  /** Since when it has been running. */
  readonly since?: number;
}

export const timeLeft = ({ left, since }: Countdown, now: number): number =>
  since === undefined ? left : Math.max(0, left - (now - since));

export const startedCountdown = (countdown: Countdown, now: number): Countdown =>
  countdown.since === undefined ? { ...countdown, since: now } : countdown;

export const stoppedCountdown = (countdown: Countdown, now: number): Countdown => ({
  left: timeLeft(countdown, now),
});

/** Seconds as they are shown and scored: one that has begun still counts. */
export const secondsOf = (milliseconds: number): number => Math.ceil(milliseconds / 1000);

/** What is bought when the time is up. */
export const extraTime = { seconds: 30, price: 20 } as const;

/** Bought time wins no tokens: their marks move along. */
export const extendedMarks = (marks: readonly number[]): number[] =>
  marks.map((mark) => mark + extraTime.seconds);

/** One token for each mark that lies below the seconds left. */
export const scoreLevelTokens = (marks: readonly number[], secondsLeft: number): number =>
  marks.filter((mark) => mark < secondsLeft).length;

/** A box that a level has opened. */
export interface ReachedMilestone {
  /** Counted from 1. */
  readonly index: number;
  readonly reward: RewardContents;
}

export interface LevelOutcome {
  readonly progress: EventPlayerProgress;
  readonly milestones: readonly ReachedMilestone[];
  /** With the last level. */
  readonly eventReward?: RewardContents;
}

/** What a guessed level changes. No box is lost, however many tokens come at once. */
export function completeLevel(
  { data }: EventRecord,
  progress: EventPlayerProgress,
  tokens: number,
): LevelOutcome {
  const level = progress.level + 1;
  const token = progress.token + tokens;
  const milestones = data.milestones
    .map((milestone, at) => ({ ...milestone, index: at + 1 }))
    .filter(({ index, tokens: needed }) => index > progress.milestone && needed <= token)
    .map(({ index, reward }) => ({ index, reward }));
  const milestone = milestones.at(-1)?.index ?? progress.milestone;
  return {
    progress: { ...progress, level, token, milestone },
    milestones,
    ...(level === data.levelCount && { eventReward: data.reward }),
  };
}

/** The last level is guessed or left: there is nothing to skip to. */
export const canSkipLevel = ({ data }: EventRecord, { level, token }: EventPlayerProgress): boolean =>
  token > 0 && level < data.levelCount - 1;

export const skipLevel = (progress: EventPlayerProgress): EventPlayerProgress => ({
  ...progress,
  level: progress.level + 1,
  token: progress.token - 1,
});
