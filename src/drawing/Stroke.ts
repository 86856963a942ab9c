import { type Argb, type BoardPoint, WHITE } from '../records/DrawingCommand';

/** One line of the pen or the eraser, in the units of the board on which it is painted. */
export interface Stroke {
  /** In drawing order. Grows while the stroke is open; every change comes as a new `Stroke`. */
  readonly points: readonly BoardPoint[];
  readonly color: Argb;
  readonly width: number;
  /** The width with which it was drawn; differs from `width` on a board of another size. */
  readonly penSize: number;
  readonly isEraser: boolean;
}

/** How much larger it is painted than it was drawn; 1 where a stored drawing holds what is no size. */
export function scaleOf({ width, penSize }: Pick<Stroke, 'width' | 'penSize'>): number {
  const scale = width / penSize;
  return scale > 0 && scale < Number.POSITIVE_INFINITY ? scale : 1;
}

/** What stands between two strokes. */
export function noStroke(isEraser = false): Stroke {
  return { points: [], color: WHITE, width: 0, penSize: 0, isEraser };
}
