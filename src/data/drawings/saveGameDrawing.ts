import type { Documents } from '../../backend/Documents';
import { type GameDrawing, gameDrawingToMap } from '../../records/DrawingData';
import { documentPath } from '../../records/documentPath';

/**
 * Stores a finished drawing. Safe to repeat. With a signal, the phone doesn't save the request until it is sent: the move
 * that is saved with the drawing is enough, and large drawings soon fill the phone's storage.
 */
export function saveGameDrawing(
  documents: Documents,
  drawing: GameDrawing,
  signal?: AbortSignal,
): Promise<void> {
  const path = documentPath('drawings_v3', drawing.id);
  return documents.transaction(async (transaction) => void transaction.set(path, gameDrawingToMap(drawing)), {
    signal,
  });
}
