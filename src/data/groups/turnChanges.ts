import { type FieldChange, serverTime } from '../../backend/Documents';
import type { CanvasTurn } from './canvasRules';

/** Writes a move: a new turn begins at the server's time. */
export const turnChanges = ({ state, turn, turnDrawingKey, expired }: CanvasTurn): FieldChange[] => [
  [['state'], state],
  [['turn'], turn],
  [['turnDrawingKey'], turnDrawingKey],
  [['expired'], expired],
  [['turnTs'], serverTime()],
  [['updatedAt'], serverTime()],
];
