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

/** Returns a drawing of a game or of a group. Fails if there is none with this id. */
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
