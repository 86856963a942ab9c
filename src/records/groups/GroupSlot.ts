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

/** Means that the number of drawings isn't limited. */
export const noLimit = 9_999_999_999;

/** One canvas that a group shares. */
export const groupSlotShape = shape({
  id: text,
  version: integer,
  groupId: text,
  state: oneOf(slotStates),
  /** Id of the player who is drawing, or whose drawing is shown; "" if the canvas is free. */
  turn: withDefault(text, ''),
  boughtBy: nullable(text),
  /** Start of the turn, which also identifies it. */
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

/** Replaces a missing canvas. Compare by identity. */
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

/** The group's guesses of one drawing. */
export const slotGuessDataShape = shape({
  /** Artist and points of the word, so that the drawing itself needn't be read for them. */
  artistId: withDefault(text, ''),
  wordPoints: withDefault(integer, 0),
  guessedPlayers: withDefault(texts, []),
  giveupPlayers: withDefault(texts, []),
  /** Id of the first player who was right, or "". */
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

/** One player's guesses of a group's drawing. */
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

/** Shows that a player is still drawing on a canvas. Each player has one document, which every heartbeat replaces. */
export const heartbeatShape = shape({
  type: oneOf(heartBeatDataTypes),
  ts: timeOfWrite,
  gid: text,
  sid: text,
  /** Number of this heartbeat within the turn, from 1. */
  beat: integer,
  /** The `turnTs` of the turn in milliseconds. */
  tts: integer,
});
export type Heartbeat = RecordOf<typeof heartbeatShape>;

/** Time at which a canvas's current turn ends. Every canvas that isn't empty has one. */
export const canvasDeadlineShape = shape({ groupId: text, slotId: text, dueAt: time });
export type CanvasDeadline = RecordOf<typeof canvasDeadlineShape>;
