import { Timestamp } from '../../backend/Timestamp';
import { heartBeatDataTypes, slotStates, slotTypes } from '../enumerations';
import {
  boolean,
  integer,
  nullable,
  oneOf,
  type RecordOf,
  shape,
  text,
  texts,
  time,
  timeOfWrite,
  withDefault,
} from '../shape';

/** More than anybody draws. */
export const noLimit = 9_999_999_999;

/** One canvas that a group shares. */
export const groupSlotShape = shape({
  id: text,
  version: integer,
  groupId: text,
  state: oneOf(slotStates),
  /** Who draws, or whose drawing is up; "" when nobody holds the canvas. */
  turn: withDefault(text, ''),
  boughtBy: nullable(text),
  /** Names the turn: new with each one. */
  turnTs: timeOfWrite,
  turnDrawingKey: withDefault(text, ''),
  currentStreak: integer,
  maxStreak: integer,
  drawCount: withDefault(integer, 0),
  maxDrawings: withDefault(integer, noLimit),
  guessCount: withDefault(integer, 0),
  createdAt: timeOfWrite,
  updatedAt: timeOfWrite,
  type: withDefault(oneOf(slotTypes), 'defaultSlot'),
  expired: withDefault(boolean, false),
});
export type GroupSlot = RecordOf<typeof groupSlotShape>;

/** Stands where there is no canvas; compare by identity. */
export const emptyGroupSlot: GroupSlot = {
  id: '',
  version: 0,
  groupId: '',
  state: 'unknown',
  turn: '',
  boughtBy: undefined,
  turnTs: Timestamp.now(),
  turnDrawingKey: '',
  currentStreak: 0,
  maxStreak: 0,
  drawCount: 0,
  maxDrawings: 0,
  guessCount: 0,
  createdAt: Timestamp.now(),
  updatedAt: Timestamp.now(),
  type: 'defaultSlot',
  expired: false,
};

/** How the whole group fares with one drawing. */
export const slotGuessDataShape = shape({
  /** Who drew it, and what its word is worth: nobody has to open the drawing for that. */
  artistId: withDefault(text, ''),
  wordPoints: withDefault(integer, 0),
  guessedPlayers: withDefault(texts, []),
  giveupPlayers: withDefault(texts, []),
  /** "" until somebody was right. */
  firstGuess: withDefault(text, ''),
  lastGuessBy: withDefault(text, ''),
  updatedAt: timeOfWrite,
});
export type SlotGuessData = RecordOf<typeof slotGuessDataShape>;

export const emptySlotGuessData: SlotGuessData = {
  artistId: '',
  wordPoints: 0,
  guessedPlayers: [],
  giveupPlayers: [],
  firstGuess: '',
  lastGuessBy: '',
  updatedAt: Timestamp.now(),
};

/** How one player fares with one drawing of a group. */
export const groupGuessDataShape = shape({
  groupId: text,
  slotId: text,
  giveupCount: withDefault(integer, 0),
  rewardPoints: withDefault(integer, 0),
  guessed: withDefault(boolean, false),
  skipped: withDefault(boolean, false),
  startAt: timeOfWrite,
  updatedAt: timeOfWrite,
});
export type GroupGuessData = RecordOf<typeof groupGuessDataShape>;

export const emptyGroupGuessData: GroupGuessData = {
  groupId: '',
  slotId: '',
  giveupCount: 0,
  rewardPoints: 0,
  guessed: false,
  skipped: false,
  startAt: Timestamp.now(),
  updatedAt: Timestamp.now(),
};

/** Says that a player is still at work on a canvas. Each player has one, replaced by every beat. */
export const heartbeatShape = shape({
  type: oneOf(heartBeatDataTypes),
  ts: timeOfWrite,
  gid: text,
  sid: text,
  /** Counts the beats of the turn, from 1. */
  beat: integer,
  /** The turn's `turnTs` in milliseconds. */
  tts: integer,
});
export type Heartbeat = RecordOf<typeof heartbeatShape>;

/** When a canvas's present turn runs out; there is one for each canvas that is not empty. */
export const canvasDeadlineShape = shape({ groupId: text, slotId: text, dueAt: time });
export type CanvasDeadline = RecordOf<typeof canvasDeadlineShape>;
