import { drawingImagePath } from '../records/DrawingData';
import type { StorageService } from '../registry/contracts/StorageService';
import { minute } from '../state/durations';

const patience = 5 * minute;

/** Uploads the picture of a drawing. Returns false if that failed. Sending a drawing need not wait for it. */
export function uploadDrawingPng(
  storage: Pick<StorageService, 'uploadPng'>,
  drawingId: string,
  png: Uint8Array,
): Promise<boolean> {
  return storage.uploadPng(drawingImagePath(drawingId), png, patience);
}
