import type { StoredMap } from '../backend/Documents';
import { Timestamp } from '../backend/Timestamp';
import type { DrawingCommand } from './DrawingCommand';
import { decodeDrawingText, encodeDrawingCommands } from './drawingStream';
import { asFields, type Fields, optional, readInteger, readMap, readText, readTruth } from './fields';
import { readTime } from './readTime';
import { newUuid } from './uuid';
import { newWord, type Word, wordFromJson, wordToJson } from './Word';

export interface CanvasSize {
  readonly width: number;
  readonly height: number;
}

/** Size, end and drawing time are missing until the drawing is sent; without them it cannot be stored. */
export interface DrawingMeta {
  /** The board on which it was drawn, in board units. */
  readonly canvasSize?: CanvasSize;
  readonly word: Word;
  readonly createdAt: Timestamp;
  readonly endedAt?: Timestamp;
  /** Sum of the commands' times, in milliseconds. */
  readonly drawingTime?: number;
}

/** A finished drawing: who drew it, what and how. */
export interface DrawingData {
  readonly version: number;
  readonly commands: readonly DrawingCommand[];
  readonly meta: DrawingMeta;
  readonly id: string;
  readonly playerId: string;
}

export interface GameDrawing extends DrawingData {
  readonly gameId: string;
  /** The drawer's canvas in that game. */
  readonly canvasId: string;
}

export interface GroupDrawing extends DrawingData {
  readonly groupId: string;
  readonly slotId: string;
  /** Names the turn in which it was drawn, as heartbeats do. */
  readonly turn: number;
  readonly archived?: boolean;
}

/** A drawing that an event offers for guessing. */
export type EventDrawing = DrawingData;

export function newDrawingMeta(word: Word): DrawingMeta {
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

/** Stand where there is no drawing; compare by identity. */
export const emptyGameDrawing: GameDrawing = { ...nothing, gameId: '', canvasId: '' };

function drawingMetaToMap(meta: DrawingMeta): StoredMap {
  const { canvasSize, endedAt, drawingTime } = meta;
  if (!canvasSize || !endedAt || drawingTime === undefined) {
    throw new TypeError('A drawing needs its canvas size, end and drawing time before it can be stored');
  }
  return {
    s: { w: canvasSize.width, h: canvasSize.height },
    w: wordToJson(meta.word),
    ct: meta.createdAt,
    et: endedAt,
    dt: drawingTime,
  };
}

/** Serves event drawings too. */
export function drawingToMap(drawing: DrawingData): StoredMap {
  return {
    v: drawing.version,
    db: encodeDrawingCommands(drawing.commands),
    meta: drawingMetaToMap(drawing.meta),
    id: drawing.id,
    pid: drawing.playerId,
  };
}

export function gameDrawingToMap(drawing: GameDrawing): StoredMap {
  return { ...drawingToMap(drawing), gid: drawing.gameId, cid: drawing.canvasId };
}

export function groupDrawingToMap(drawing: GroupDrawing): StoredMap {
  // Written even without a value: the group's gallery asks for drawings whose "archived" is null.
  const archived = drawing.archived ?? null;
  const { groupId, slotId, turn } = drawing;
  return { ...drawingToMap(drawing), gid: groupId, sid: slotId, tts: turn, archived };
}

function readNumber(fields: Fields, key: string): number {
  const value = fields[key];
  if (typeof value !== 'number') throw new TypeError(`"${key}" must be a number`);
  return value;
}

function readDrawingMeta(fields: Fields): DrawingMeta {
  const size = readMap(fields, 's');
  return {
    canvasSize: { width: readNumber(size, 'w'), height: readNumber(size, 'h') },
    word: wordFromJson(readMap(fields, 'w')),
    createdAt: readTime(fields, 'ct'),
    endedAt: readTime(fields, 'et'),
    drawingTime: readInteger(fields, 'dt'),
  };
}

function readDrawing(fields: Fields): DrawingData {
  return {
    version: optional(fields, 'v', readInteger, 0),
    commands: decodeDrawingText(readText(fields, 'db')),
    meta: readDrawingMeta(readMap(fields, 'meta')),
    id: readText(fields, 'id'),
    playerId: readText(fields, 'pid'),
  };
}

/** Reads documents and the drawings that come with the game. */
export function readGameDrawingMap(data: unknown): GameDrawing {
  const fields = asFields(data, 'drawing');
  return { ...readDrawing(fields), gameId: readText(fields, 'gid'), canvasId: readText(fields, 'cid') };
}

export function readGroupDrawingMap(data: unknown): GroupDrawing {
  const fields = asFields(data, 'drawing');
  const archived = optional(fields, 'archived', readTruth, undefined);
  return {
    ...readDrawing(fields),
    groupId: readText(fields, 'gid'),
    slotId: readText(fields, 'sid'),
    turn: optional(fields, 'tts', readInteger, 0),
    ...(archived !== undefined && { archived }),
  };
}

export function readEventDrawingMap(data: unknown): EventDrawing {
  return readDrawing(asFields(data, 'drawing'));
}

/**
 * The stored picture of a drawing. The doubled slash belongs to the name.
 * Ids come from other players' documents, so one that could point elsewhere is refused.
 */
export function drawingImagePath(drawingId: string): string {
  if (!/^[\w-]+$/.test(drawingId)) throw new TypeError('This is not the id of a drawing');
  return `game/drawings//${drawingId}.png`;
}
