import { documentLimit } from '../backend/shared/protocol';
import { Timestamp } from '../backend/Timestamp';
import type { DrawingCommand } from './DrawingCommand';
import { decodeDrawingText, encodeWithin } from './drawingStream';
import { readText } from './fields';
import {
  boolean,
  type Field,
  integer,
  maxLength,
  nested,
  onceFinished,
  optional,
  type RecordOf,
  shape,
  storedAs,
  text,
  time,
  withDefault,
} from './shape';
import { newUuid } from './uuid';
import { newWord, type Word, wordShape } from './Word';

/** Fails unless the length is positive: a board without a size can't be drawn on, nor can its drawing be shown. */
const length: Field<number> = {
  read(fields, key) {
    const value = fields[key];
    if (typeof value === 'number' && value > 0 && Number.isFinite(value)) return value;
    throw new TypeError(`"${key}" must be a length`);
  },
  write: (value) => value,
};
const sizeShape = shape({ width: storedAs('w', length), height: storedAs('h', length) });
export type CanvasSize = RecordOf<typeof sizeShape>;

const onceSent = <Value, Stored>(field: Field<Value, Stored>) =>
  onceFinished('A drawing needs its canvas size, end and drawing time before it can be stored', field);

const metaShape = shape({
  /** Size of the board on which it was drawn, in board units. */
  canvasSize: storedAs('s', onceSent(nested(sizeShape))),
  word: storedAs('w', nested(wordShape)),
  createdAt: storedAs('ct', time),
  endedAt: storedAs('et', onceSent(time)),
  /** Sum of the commands' times, in milliseconds. */
  drawingTime: storedAs('dt', onceSent(integer)),
});
export type DrawingMeta = RecordOf<typeof metaShape>;

/** Characters that a drawing's document has room for besides its strokes. */
const otherFields = 16 * 1024;

const commands: Field<readonly DrawingCommand[], string> = {
  read: (fields, key) => decodeDrawingText(readText(fields, key)),
  write: (drawn) => encodeWithin(documentLimit - otherFields, drawn),
  isReadable: (packed) => packed.length % 4 === 0 && /^[A-Za-z\d+/]*={0,2}$/.test(packed),
};

/** A finished drawing with its artist. Events offer such drawings for guessing. */
export const drawingShape = shape({
  version: storedAs('v', withDefault(integer, 0)),
  commands: storedAs('db', maxLength(documentLimit, commands)),
  meta: nested(metaShape),
  id: text,
  playerId: storedAs('pid', text),
});
export type DrawingData = RecordOf<typeof drawingShape>;
export type EventDrawing = DrawingData;

const { id, playerId, meta } = drawingShape.fields;
/** A drawing without its strokes, which take long to decode. */
export const drawingCaptionShape = shape({ id, playerId, meta });

export const gameDrawingShape = shape({
  ...drawingShape.fields,
  gameId: storedAs('gid', text),
  /** Id of the artist's canvas in that game. */
  canvasId: storedAs('cid', text),
});
export type GameDrawing = RecordOf<typeof gameDrawingShape>;

export const groupDrawingShape = shape({
  ...drawingShape.fields,
  groupId: storedAs('gid', text),
  slotId: storedAs('sid', text),
  /** The turn in which it was drawn, as in `heartbeatShape`. */
  turn: storedAs('tts', withDefault(integer, 0)),
  /** Written even without a value, since the group's gallery queries drawings whose "archived" is null. */
  archived: optional(boolean, null),
});
export type GroupDrawing = RecordOf<typeof groupDrawingShape>;

export const { read: readEventDrawingMap, write: drawingToMap } = drawingShape;
export const { read: readGameDrawingMap, write: gameDrawingToMap } = gameDrawingShape;
export const { read: readGroupDrawingMap, write: groupDrawingToMap } = groupDrawingShape;

function newDrawingMeta(word: Word): DrawingMeta {
  return { word, createdAt: Timestamp.now() };
}

function newDrawing(playerId: string, word: Word): DrawingData {
  return { version: 1, commands: [], meta: newDrawingMeta(word), id: newUuid(), playerId };
}

export function newGameDrawing(gameId: string, canvasId: string, playerId: string, word: Word): GameDrawing {
  return { ...newDrawing(playerId, word), gameId, canvasId };
}

export function newGroupDrawing(
  groupId: string,
  slotId: string,
  turn: number,
  playerId: string,
  word: Word,
): GroupDrawing {
  return { ...newDrawing(playerId, word), groupId, slotId, turn };
}

const nothing: DrawingData = { ...newDrawing('', newWord()), id: '' };

/** Replaces a missing drawing. Compare by identity. */
export const emptyGameDrawing: GameDrawing = { ...nothing, gameId: '', canvasId: '' };

/**
 * Returns the path of a drawing's picture. The double slash is part of the stored path. Ids come from other players'
 * documents, so an id that could lead to another path is refused.
 */
export function drawingImagePath(drawingId: string): string {
  if (!/^[\w-]+$/.test(drawingId)) throw new TypeError('This is not the id of a drawing');
  return `game/drawings//${drawingId}.png`;
}
