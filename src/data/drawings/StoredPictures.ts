import { type DrawingData, drawingImagePath } from '../../records/DrawingData';
import type { DrawingPictures } from '../../registry/contracts/DrawingPictures';
import type { StorageService } from '../../registry/contracts/StorageService';

export interface StoredPicturesOptions {
  readonly storage: StorageService;
  readonly fetchDrawingById: (drawingId: string) => Promise<DrawingData>;
  readonly paint: (drawing: DrawingData) => Promise<Uint8Array | undefined>;
}

/**
 * The pictures that artists have sent. Robots send none, and one may be on its way or lost: then it is painted here.
 */
export class StoredPictures implements DrawingPictures {
  private readonly painted = new Map<string, string>();

  constructor(private readonly options: StoredPicturesOptions) {}

  async addressOf(drawingId: string): Promise<string> {
    // Other players name the drawing, so the id may be anything.
    const path = drawingImagePath(drawingId);
    return (
      this.painted.get(drawingId) ??
      this.options.storage.downloadUrlCached(path).catch(() => this.paint(drawingId))
    );
  }

  close(): void {
    for (const address of this.painted.values()) URL.revokeObjectURL(address);
    this.painted.clear();
  }

  private async paint(drawingId: string): Promise<string> {
    const png = await this.options.paint(await this.options.fetchDrawingById(drawingId));
    if (!png) throw new Error(`The drawing ${drawingId} is empty`);
    const address = URL.createObjectURL(new Blob([png as Uint8Array<ArrayBuffer>], { type: 'image/png' }));
    this.painted.set(drawingId, address);
    return address;
  }
}
