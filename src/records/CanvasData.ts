import { Timestamp } from '../backend/Timestamp';
import { integer, oneOf, optional, type RecordOf, shape, storedAs, text, time } from './shape';
import { newUuid } from './uuid';

/** State of a player's canvas in a game, which also decides which screen the player sees. */
const canvasStates = ['unknown', 'draw', 'guess', 'playback', 'wait'] as const;
export type CanvasState = (typeof canvasStates)[number];

/** One player's canvas in one game. */
export const canvasShape = shape({
  version: integer,
  id: text,
  state: storedAs('canvasState', oneOf(canvasStates)),
  updatedAt: time,
  /** The last drawing that the player sent. */
  currentDrawingKey: storedAs('drawingKey', optional(text)),
});
export type CanvasData = RecordOf<typeof canvasShape>;

export function newCanvasData(state: CanvasState = 'wait'): CanvasData {
  return { version: 0, id: newUuid(), state, updatedAt: Timestamp.now() };
}
