import type { Documents } from '../../backend/Documents';
import { type GameDrawing, gameDrawingToMap } from '../../records/DrawingData';
import { documentPath } from '../../records/documentPath';

/** Stores a finished drawing. Safe to repeat. */
export function saveGameDrawing(documents: Documents, drawing: GameDrawing): Promise<void> {
  return documents.set(documentPath('drawings_v3', drawing.id), gameDrawingToMap(drawing));
}
