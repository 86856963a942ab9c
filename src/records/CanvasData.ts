import type { WriteMap } from '../backend/Documents';
import { Timestamp } from '../backend/Timestamp';
import { type Fields, optional, readInteger, readText } from './fields';
import { readTime } from './readTime';
import { decodeStoredEnum } from './storedEnum';
import { newUuid } from './uuid';

/** Where a player's canvas stands in a game; also the screen that a player must see. */
export const canvasStates = ['unknown', 'draw', 'guess', 'playback', 'wait'] as const;
export type CanvasState = (typeof canvasStates)[number];

/** One player's canvas in one game. */
export interface CanvasData {
  readonly version: number;
  readonly id: string;
  readonly state: CanvasState;
  readonly updatedAt: Timestamp;
  /** The drawing that the player sent last. */
  readonly currentDrawingKey?: string;
}

export function newCanvasData(state: CanvasState = 'wait'): CanvasData {
  return { version: 0, id: newUuid(), state, updatedAt: Timestamp.now() };
}

export function readCanvasData(fields: Fields): CanvasData {
  const drawingKey = optional(fields, 'drawingKey', readText, undefined);
  return {
    version: readInteger(fields, 'version'),
    id: readText(fields, 'id'),
    state: decodeStoredEnum(canvasStates, fields.canvasState),
    updatedAt: readTime(fields, 'updatedAt'),
    ...(drawingKey !== undefined && { currentDrawingKey: drawingKey }),
  };
}

export function canvasDataToJson(canvas: CanvasData): WriteMap {
  return {
    version: canvas.version,
    id: canvas.id,
    canvasState: canvas.state,
    updatedAt: canvas.updatedAt,
    ...(canvas.currentDrawingKey !== undefined && { drawingKey: canvas.currentDrawingKey }),
  };
}
