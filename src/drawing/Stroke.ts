import { type Argb, type BoardPoint, WHITE } from '../records/DrawingCommand';

/** A line of the pen or the eraser, in the units of the board on which it is painted. */
export interface Stroke {
  /** In drawing order. The array grows while the stroke is open; every change comes as a new `Stroke`. */
  readonly points: readonly BoardPoint[];
  readonly color: Argb;
  readonly width: number;
  /** The width at which the stroke was drawn. Differs from `width` on a board of another size. */
  readonly penSize: number;
  readonly isEraser: boolean;
}

/** Returns how much larger the stroke is painted than it was drawn. 1 if a stored drawing has an invalid size. */
export function scaleOf({ width, penSize }: Pick<Stroke, 'width' | 'penSize'>): number {
  const scale = width / penSize;
  return scale > 0 && scale < Number.POSITIVE_INFINITY ? scale : 1;
}

/** The current stroke while nothing is being drawn. */
export function noStroke(isEraser = false): Stroke {
  return { points: [], color: WHITE, width: 0, penSize: 0, isEraser };
}
