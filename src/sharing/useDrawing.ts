import { fetchDrawingById } from '../data/drawings/fetchDrawingById';
import type { DrawingData } from '../records/DrawingData';
import { Backend } from '../registry/contracts/Backend';
import { service } from '../registry/services';
import { useLoaded } from '../state/useLoaded';

/** Returns undefined while the drawing is loading, and 'gone' if it can't be loaded. */
export function useDrawing(drawingId: string): DrawingData | 'gone' | undefined {
  return useLoaded<DrawingData | 'gone'>(
    () =>
      fetchDrawingById(service(Backend).documents, drawingId).catch((error) => {
        console.error(`The drawing ${drawingId} cannot be shown`, error);
        return 'gone';
      }),
    drawingId,
  );
}
