import { Timestamp } from '../backend/Timestamp';
import { integer, oneOf, optional, type RecordOf, shape, storedAs, text, time } from './shape';
import { newUuid } from './uuid';

/** Where a player's canvas stands in a game; also the screen that a player must see. */
export const canvasStates = ['unknown', 'draw', 'guess', 'playback', 'wait'] as const;
export type CanvasState = (typeof canvasStates)[number];

/** One player's canvas in one game. */
export const canvasShape = shape({
  version: integer,
  id: text,
  state: storedAs('canvasState', oneOf(canvasStates)),
  updatedAt: time,
  /** The drawing that the player sent last. */
  currentDrawingKey: storedAs('drawingKey', optional(text)),
});
export type CanvasData = RecordOf<typeof canvasShape>;

export function newCanvasData(state: CanvasState = 'wait'): CanvasData {
  return { version: 0, id: newUuid(), state, updatedAt: Timestamp.now() };
}
