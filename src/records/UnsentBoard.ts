import type { Argb } from './DrawingCommand';
import type { CanvasSize } from './DrawingData';
import type { InspirationAsset } from './InspirationAsset';

/** Pen settings for the next stroke. */
export interface PenTools {
  readonly color: Argb;
  readonly penSize: number;
  readonly eraserSize: number;
  readonly erasing: boolean;
}

/** Position of a reference image, in pixels of a canvas of the given size. */
export interface ImageLayout {
  readonly canvas: CanvasSize;
  readonly box: CanvasSize & { readonly x: number; readonly y: number };
}

/** Everything on the board of an unsent drawing. Saved on the phone in case the game is closed. */
export interface UnsentBoard {
  readonly drawingId: string;
  /** Undefined until the board has been shown. */
  readonly canvasSize?: CanvasSize;
  readonly tools: PenTools;
  /** Encoded drawing commands. */
  readonly drawn: string;
  readonly inspirationApplied: boolean;
  /** Reference images that cost nothing more for this drawing. Earlier versions of the game didn't save them. */
  readonly takenImages?: readonly InspirationAsset[];
  readonly inspiration?: UnsentInspiration;
}

export interface UnsentInspiration {
  readonly asset: InspirationAsset;
  readonly mode: 'position' | 'trace' | 'preview';
  /** Encoded commands of the tracing layer, which starts with a copy of the drawing. */
  readonly traced: string;
  readonly copiedStrokes: number;
  /** Undefined until the image is loaded. */
  readonly layout?: ImageLayout;
}
