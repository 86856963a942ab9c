import type { Documents } from '../../backend/Documents';
import { type GameDrawing, gameDrawingToMap } from '../../records/DrawingData';
import { documentPath } from '../../records/documentPath';

/** The drawings that were sent, by the signal that takes them back. */
const sent = new WeakMap<AbortSignal, Promise<void>>();

/**
 * Stores a finished drawing. Safe to repeat: with the same signal a drawing that is still on its way isn't sent again. On a
 * slow connection, each further copy would hold up whatever follows.
 *
 * With a signal, the phone doesn't save the request until it is sent: the move that is saved with the drawing is enough,
 * and large drawings soon fill the phone's storage.
 */
export function saveGameDrawing(
  documents: Documents,
  drawing: GameDrawing,
  signal?: AbortSignal,
): Promise<void> {
  const earlier = signal && sent.get(signal);
  if (earlier) return earlier;
  const path = documentPath('drawings_v3', drawing.id);
  const stored = documents.transaction(
    async (transaction) => void transaction.set(path, gameDrawingToMap(drawing)),
    { signal },
  );
  if (signal) {
    sent.set(signal, stored);
    stored.catch(() => sent.delete(signal));
  }
  return stored;
}
