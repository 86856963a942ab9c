import type { InspirationAsset } from '../records/InspirationAsset';
import type { ImageLayout } from '../records/UnsentBoard';

/** Steps of drawing after a reference image; `none` is plain drawing. */
export type InspirationMode = 'none' | 'position' | 'startTrace' | 'trace' | 'preview';

export interface InspirationModeValue {
  readonly mode: InspirationMode;
  /** The reference image that the player picked. */
  readonly asset?: InspirationAsset;
}

export const noInspiration: InspirationModeValue = { mode: 'none' };

/** The picture in its frame on the canvas. */
export interface PlacedImage {
  /** Undefined until the image has been loaded. */
  readonly layout?: ImageLayout | undefined;
  /** From now on it lies still. */
  markApplied(): void;
}

/** The main button under the canvas. */
export function drawingActionLabel(mode: InspirationMode): string {
  switch (mode) {
    case 'position':
    case 'startTrace':
      return 'CONTINUE';
    case 'trace':
      return 'APPLY';
    case 'preview':
      return 'BACK TO DRAWING';
    default:
      return 'SEND';
  }
}
