import { drawingImagePath } from '../records/DrawingData';
import type { StorageService } from '../registry/contracts/StorageService';

/** Stores the picture of a drawing; returns false when that failed. Senders need not wait for it. */
export function uploadDrawingPng(
  storage: Pick<StorageService, 'uploadPng'>,
  drawingId: string,
  png: Uint8Array,
): Promise<boolean> {
  return storage.uploadPng(drawingImagePath(drawingId), png);
}
