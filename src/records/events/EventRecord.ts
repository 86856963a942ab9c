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

/** Events call the coins of a reward "coins". */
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

/** What waits for whoever holds this many tokens. */
export interface EventMilestone {
  readonly tokens: number;
  readonly reward: RewardContents;
}

/** Stored under their tokens; here the nearest one comes first. */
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

/** Names of pictures of the game. */
const assetsShape = shape({
  titleImg: text,
  /** The event's token. */
  collectibleImg: text,
  ftueImg1: text,
  ftueImg2: text,
  thumbImg: text,
  bgImg: text,
});

const levelShape = shape({
  /** A guess earns one token for each of these seconds that are more than left. */
  marks: storedAs('collect_ts', integers),
  drawingId: storedAs('drawing_id', text),
  /** Seconds. */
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
  /** For the last level. */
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

/** An event of a kind that this version doesn't know keeps its data to itself. */
const data: Field<EventData> = {
  read: (fields, key) => (fields.type === 'unknown' ? noData : dataShape.read(fields[key])),
  write: dataShape.write,
};

/** A game against the clock that is open for some days. */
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

/** How far a player has come in one event. */
export const eventProgressShape = shape({
  /** Levels behind them, and so the index of the next one. */
  level: integer,
  token: integer,
  /** The last one reached, counted from 1. */
  milestone: integer,
  levelMilestone: storedAs('level_milestone', integer),
});
export type EventPlayerProgress = RecordOf<typeof eventProgressShape>;

export const noEventProgress: EventPlayerProgress = { level: 0, token: 0, milestone: 0, levelMilestone: 0 };

/** An event as one player meets it. */
export interface EventEntry {
  readonly event: EventRecord;
  readonly progress: EventPlayerProgress;
  /** Begun, on this device or elsewhere. */
  readonly isStarted: boolean;
}
