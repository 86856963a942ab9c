import type { Documents } from '../../backend/Documents';
import { type GameDrawing, gameDrawingToMap } from '../../records/DrawingData';
import { uploadDrawing } from './uploadDrawing';

/** Stores a finished drawing. Safe to repeat. */
export const saveGameDrawing = (
  documents: Documents,
  drawing: GameDrawing,
  signal?: AbortSignal,
): Promise<void> => uploadDrawing(documents, drawing.id, gameDrawingToMap(drawing), signal);
