import { pngBlob } from '../../device/pngBlob';
import { type DrawingData, drawingImagePath } from '../../records/DrawingData';
import type { DrawingPictures } from '../../registry/contracts/DrawingPictures';
import type { StorageService } from '../../registry/contracts/StorageService';

export interface StoredPicturesOptions {
  readonly storage: StorageService;
  readonly fetchDrawingById: (drawingId: string) => Promise<DrawingData>;
  readonly paint: (drawing: DrawingData) => Promise<Uint8Array | undefined>;
}

/**
 * Pictures of drawings, as uploaded by their artists. Robots upload none, and an upload may be late or lost; then the
 * picture is rendered on this phone.
 */
export class StoredPictures implements DrawingPictures {
  private readonly painted = new Map<string, string>();

  constructor(private readonly options: StoredPicturesOptions) {}

  async addressOf(drawingId: string): Promise<string> {
    // The id comes from other players, so it may be any text.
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
    const address = URL.createObjectURL(pngBlob(png));
    this.painted.set(drawingId, address);
    return address;
  }
}
