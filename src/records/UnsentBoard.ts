import type { Argb } from './DrawingCommand';
import type { CanvasSize } from './DrawingData';
import type { InspirationAsset } from './InspirationAsset';

/** What the next stroke is drawn with. */
export interface PenTools {
  readonly color: Argb;
  readonly penSize: number;
  readonly eraserSize: number;
  readonly erasing: boolean;
}

/** Where a reference image lies on the canvas, in pixels of a canvas of the given size. */
export interface ImageLayout {
  readonly canvas: CanvasSize;
  readonly box: CanvasSize & { readonly x: number; readonly y: number };
}

/** All that is on the board of a drawing that has not been sent: what a phone keeps in case the game is closed. */
export interface UnsentBoard {
  readonly drawingId: string;
  /** Missing until the board has been shown. */
  readonly canvasSize?: CanvasSize;
  readonly tools: PenTools;
  /** Packed commands. */
  readonly drawn: string;
  readonly inspirationApplied: boolean;
  readonly inspiration?: UnsentInspiration;
}

export interface UnsentInspiration {
  readonly asset: InspirationAsset;
  readonly mode: 'position' | 'trace' | 'preview';
  /** Packed commands of the layer for tracing; it begins with a copy of the drawing. */
  readonly traced: string;
  readonly copiedStrokes: number;
  /** Missing until the image has been loaded. */
  readonly layout?: ImageLayout;
}
