import { BackendError } from '../../backend/BackendError';
import type { Documents } from '../../backend/Documents';
import {
  emptyGameDrawing,
  type GameDrawing,
  type GroupDrawing,
  readGameDrawingMap,
  readGroupDrawingMap,
} from '../../records/DrawingData';
import { documentPath } from '../../records/documentPath';

/** A drawing of which only the id is known: one of a game, or else one of a group. Fails when there is none. */
export async function fetchDrawingById(
  documents: Documents,
  drawingId: string,
): Promise<GameDrawing | GroupDrawing> {
  if (drawingId === '') return emptyGameDrawing;
  const { data } = await documents.get(documentPath('drawings_v3', drawingId));
  if (!data) throw new BackendError('not-found', `There is no drawing ${drawingId}`);
  try {
    return readGameDrawingMap(data);
  } catch {
    return readGroupDrawingMap(data);
  }
}
