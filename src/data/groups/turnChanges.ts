import { serverTime } from '../../backend/Documents';
import type { FieldChanges } from '../../backend/FieldChanges';
import type { StoredOf } from '../../records/collections';
import type { CanvasTurn } from './canvasRules';

/** Returns the stored fields of a move. The new turn starts at the backend's time. */
export const turnChanges = ({ state, turn, turnDrawingKey, expired }: CanvasTurn) =>
  ({
    state,
    turn,
    turnDrawingKey,
    expired,
    turnTs: serverTime(),
    updatedAt: serverTime(),
  }) satisfies FieldChanges<StoredOf<'groups/slots'>>;
