import { type DrawingData, drawingImagePath } from '../records/DrawingData';
import { StorageService } from '../registry/contracts/StorageService';
import { service } from '../registry/services';
import { minute } from '../state/durations';
import { renderDrawingPng } from './renderDrawingPng';

const patience = 5 * minute;

/** Paints the drawing's picture and uploads it. Returns undefined if it could not be painted. */
export async function publishPicture(drawing: DrawingData): Promise<Uint8Array | undefined> {
  try {
    const png = await renderDrawingPng(drawing);
    if (png) uploadDrawingPng(drawing.id, png);
    return png;
  } catch (error) {
    console.error('The picture of a drawing could not be made', error);
    return undefined;
  }
}

/** Starts the upload. Nothing waits for it. */
function uploadDrawingPng(drawingId: string, png: Uint8Array): void {
  void service(StorageService).uploadPng(drawingImagePath(drawingId), png, patience);
}
