import { useEffect, useState } from 'react';
import { fetchDrawingById } from '../data/drawings/fetchDrawingById';
import type { DrawingData } from '../records/DrawingData';
import { Backend } from '../registry/contracts/Backend';
import { service } from '../registry/services';

/** Returns undefined while the drawing is loading, and 'gone' if it can't be loaded. */
export function useDrawing(drawingId: string): DrawingData | 'gone' | undefined {
  const [found, setFound] = useState<DrawingData | 'gone'>();
  useEffect(() => {
    let isHere = true;
    fetchDrawingById(service(Backend).documents, drawingId)
      .catch((error) => {
        console.error(`The drawing ${drawingId} cannot be shown`, error);
        return 'gone' as const;
      })
      .then((drawing) => isHere && setFound(drawing));
    return () => {
      isHere = false;
    };
  }, [drawingId]);
  return found;
}
