import type { InspirationAsset } from '../records/InspirationAsset';
import type { ImageLayout } from '../records/UnsentBoard';

/** Steps of tracing a reference image. `none` is plain drawing. */
export type InspirationMode = 'none' | 'position' | 'startTrace' | 'trace' | 'preview';

export interface InspirationModeValue {
  readonly mode: InspirationMode;
  /** The reference image that the player picked. */
  readonly asset?: InspirationAsset;
}

export const noInspiration: InspirationModeValue = { mode: 'none' };

/** The reference image in its frame on the canvas. */
export interface PlacedImage {
  /** Undefined until the image has been loaded. */
  readonly layout?: ImageLayout | undefined;
  /** Fixes the image's position. */
  markApplied(): void;
}

/** Returns the label of the main button under the canvas. */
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
