import type { Argb, DrawingCommand } from '../../src/records/DrawingCommand';
import type { CanvasSize } from '../../src/records/DrawingData';

/** A drawing without its drawer, as it was made stroke by stroke. */
export interface HouseDrawing {
  readonly word: string;
  readonly colors: readonly Argb[];
  readonly canvasSize: CanvasSize;
  readonly commands: readonly DrawingCommand[];
  /** Milliseconds. */
  readonly drawingTime: number;
}

/** What the players of the house can draw. */
export interface HouseDrawings {
  words(): readonly string[];
  drawing(word: string): HouseDrawing | undefined;
}
