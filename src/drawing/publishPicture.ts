import type { DrawingData } from '../records/DrawingData';
import { StorageService } from '../registry/contracts/StorageService';
import { service } from '../registry/services';
import { renderDrawingPng } from './renderDrawingPng';
import { uploadDrawingPng } from './uploadDrawingPng';

/** Paints the drawing's picture and uploads it. Returns undefined if it could not be painted. */
export async function publishPicture(drawing: DrawingData): Promise<Uint8Array | undefined> {
  try {
    const png = await renderDrawingPng(drawing);
    if (png) void uploadDrawingPng(service(StorageService), drawing.id, png);
    return png;
  } catch (error) {
    console.error('The picture of a drawing could not be made', error);
    return undefined;
  }
}
