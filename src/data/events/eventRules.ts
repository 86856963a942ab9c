import type { Timestamp } from '../../backend/Timestamp';
import type { EventEntry, EventPlayerProgress, EventRecord } from '../../records/events/EventRecord';
import type { RewardContents } from '../../records/RewardContents';

/** The player's level from which events are offered, so that new players aren't bothered with them. */
export const firstEventLevel = 3;

type Span = Pick<EventRecord, 'start' | 'end'>;

export const isUpcoming = ({ start }: Span, now: Timestamp): boolean => start.compare(now) > 0;
export const isLive = ({ start, end }: Span, now: Timestamp): boolean =>
  start.compare(now) <= 0 && end.compare(now) > 0;

export const isFinished = ({ event, progress }: Pick<EventEntry, 'event' | 'progress'>): boolean =>
  progress.level >= event.data.levelCount;

/** Sorts new events first, then started ones, then finished ones, then upcoming ones. */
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

/** A level's countdown. Times are milliseconds of a monotonic clock. */
export interface Countdown {
  readonly left: number;
  /** When it was started; undefined while it is stopped. */
  readonly since?: number;
}

export const timeLeft = ({ left, since }: Countdown, now: number): number =>
  since === undefined ? left : Math.max(0, left - (now - since));

export const startedCountdown = (countdown: Countdown, now: number): Countdown =>
  countdown.since === undefined ? { ...countdown, since: now } : countdown;

export const stoppedCountdown = (countdown: Countdown, now: number): Countdown => ({
  left: timeLeft(countdown, now),
});

/** Returns the seconds that are shown and scored. A started second counts. */
export const secondsOf = (milliseconds: number): number => Math.ceil(milliseconds / 1000);

/** Can be bought when the time is up. */
export const extraTime = { seconds: 30, price: 20 } as const;

/** Raises the time marks by the bought seconds, so that bought time wins no tokens. */
export const extendedMarks = (marks: readonly number[]): number[] =>
  marks.map((mark) => mark + extraTime.seconds);

/** Returns one token for each time mark below the seconds left. */
export const scoreLevelTokens = (marks: readonly number[], secondsLeft: number): number =>
  marks.filter((mark) => mark < secondsLeft).length;

/** A milestone's reward box that has just been opened. */
export interface ReachedMilestone {
  /** Counted from 1. */
  readonly index: number;
  readonly reward: RewardContents;
}

export interface LevelOutcome {
  readonly progress: EventPlayerProgress;
  readonly milestones: readonly ReachedMilestone[];
  /** Set after the last level. */
  readonly eventReward?: RewardContents;
}

/** Returns what the level wins: the contents of its boxes and, at the end of the event, the event's reward. */
export const rewardsOf = ({ milestones, eventReward }: LevelOutcome): readonly RewardContents[] => {
  const boxes = milestones.map(({ reward }) => reward);
  return eventReward ? [...boxes, eventReward] : boxes;
};

/** Returns the changes after a guessed level. It may reach several milestones at once. */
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

/** False for the last level, since there is nothing to skip to. */
export const canSkipLevel = ({ data }: EventRecord, { level, token }: EventPlayerProgress): boolean =>
  token > 0 && level < data.levelCount - 1;

export const skipLevel = (progress: EventPlayerProgress): EventPlayerProgress => ({
  ...progress,
  level: progress.level + 1,
  token: progress.token - 1,
});
