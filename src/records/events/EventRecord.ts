import { eventStatuses, eventTypes } from '../enumerations';
import { asFields, readMap } from '../fields';
import {
  emptyReward,
  type RewardContents,
  readRewardContents,
  rewardContentsToJson,
} from '../RewardContents';
import {
  type Field,
  integer,
  integers,
  listOf,
  nested,
  nullable,
  oneOf,
  type RecordOf,
  shape,
  storedAs,
  text,
  time,
} from '../shape';

/** Events store the coins of a reward as "coins", other rewards as "coin". */
const reward: Field<RewardContents> = {
  read(fields, key) {
    const { coins, ...others } = readMap(fields, key);
    return readRewardContents({ ...others, coin: coins ?? 0 });
  },
  write(contents) {
    const { coin, ...others } = rewardContentsToJson(contents);
    return { ...others, coins: coin! };
  },
};

/** Reward for collecting this many tokens. */
export interface EventMilestone {
  readonly tokens: number;
  readonly reward: RewardContents;
}

/** Stored by number of tokens. Here they are sorted, the smallest number first. */
const milestones: Field<readonly EventMilestone[]> = {
  read(fields, key) {
    const stored = readMap(fields, key);
    const found = Object.keys(stored).map((tokens) => {
      if (!/^\d+$/.test(tokens)) throw new TypeError(`"${tokens}" is no number of tokens`);
      return { tokens: Number(tokens), reward: reward.read(asFields(stored[tokens], tokens), 'rewards') };
    });
    return found.sort((one, other) => one.tokens - other.tokens);
  },
  write: (milestones) =>
    Object.fromEntries(
      milestones.map(({ tokens, reward: contents }) => [tokens, { rewards: reward.write(contents)! }]),
    ),
};

/** Names of the event's pictures, which are part of the app. */
const assetsShape = shape({
  titleImg: text,
  /** Picture of the event's token. */
  collectibleImg: text,
  ftueImg1: text,
  ftueImg2: text,
  thumbImg: text,
  bgImg: text,
});

const levelShape = shape({
  /** Seconds. A guess earns one token for each mark that is less than the seconds left. */
  marks: storedAs('collect_ts', integers),
  drawingId: storedAs('drawing_id', text),
  /** Time for the level in seconds. */
  timeout: integer,
  /** A sentence with `riddleGap` in place of the word. */
  idiom: nullable(text),
});
export type EventLevel = RecordOf<typeof levelShape>;

export const riddleGap = '@@@@@';

const dataShape = shape({
  collectible: nested(shape({ id: text, name: text })),
  levels: listOf(levelShape),
  milestones,
  levelCount: storedAs('num_levels', integer),
  /** Reward for completing the last level. */
  reward,
});
type EventData = RecordOf<typeof dataShape>;

const noData: EventData = {
  collectible: { id: '', name: '' },
  levels: [],
  milestones: [],
  levelCount: 0,
  reward: emptyReward,
};

/** The data of an event whose type this version doesn't know is ignored. */
const data: Field<EventData> = {
  read: (fields, key) => (fields.type === 'unknown' ? noData : dataShape.read(fields[key])),
  write: dataShape.write,
};

/** A series of levels against the clock, which is open for some days. */
export const eventShape = shape({
  version: integer,
  start: time,
  end: time,
  id: text,
  status: oneOf(eventStatuses),
  title: text,
  type: oneOf(eventTypes),
  assets: nested(assetsShape),
  data,
});
export type EventRecord = RecordOf<typeof eventShape>;

export const isRiddle = ({ type }: EventRecord): boolean => type !== 'guessWord';

/** A player's progress in one event. */
export const eventProgressShape = shape({
  /** Number of completed levels, which is also the index of the next one. */
  level: integer,
  token: integer,
  /** Last milestone that was reached, counted from 1. */
  milestone: integer,
  levelMilestone: storedAs('level_milestone', integer),
});
export type EventPlayerProgress = RecordOf<typeof eventProgressShape>;

export const noEventProgress: EventPlayerProgress = { level: 0, token: 0, milestone: 0, levelMilestone: 0 };

/** An event with one player's progress. */
export interface EventEntry {
  readonly event: EventRecord;
  readonly progress: EventPlayerProgress;
  /** True if the player has started it, on any device. */
  readonly isStarted: boolean;
}
