/** Steps of drawing after a reference image; `none` is plain drawing. */
export type InspirationMode = 'none' | 'position' | 'startTrace' | 'trace' | 'preview';

/** The reference image that the player picked. */
export interface ReferenceAsset {
  readonly id: string;
}

export interface InspirationModeValue {
  readonly mode: InspirationMode;
  readonly asset?: ReferenceAsset;
}

export const noInspiration: InspirationModeValue = { mode: 'none' };

/** The picture in its frame on the canvas. */
export interface PlacedImage {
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
