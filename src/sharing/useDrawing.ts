import { fetchDrawingById } from '../data/drawings/fetchDrawingById';
import type { DrawingData } from '../records/DrawingData';
import { Backend } from '../registry/contracts/Backend';
import { service } from '../registry/services';
import { useLoadedOrMissing } from '../ui/loading/useLoadedOrMissing';

/** Returns undefined while the drawing is loading, and 'missing' as long as it can't be loaded. */
export const useDrawing = (drawingId: string): DrawingData | 'missing' | undefined =>
  useLoadedOrMissing<DrawingData>(() => fetchDrawingById(service(Backend).documents, drawingId), drawingId);
