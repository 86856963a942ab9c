import type { Argb } from '../records/DrawingCommand';
import type { CanvasSize } from '../records/DrawingData';
import type { Stroke } from './Stroke';
import { outlineOf } from './strokeOutline';

export type Canvas2D = CanvasRenderingContext2D | OffscreenCanvasRenderingContext2D;

/** A rectangle in board units. */
export interface Bounds {
  readonly left: number;
  readonly top: number;
  readonly right: number;
  readonly bottom: number;
}

/** A stroke ready to be filled. */
export interface StrokeShape {
  readonly path: Path2D;
  readonly bounds: Bounds;
}

/** Of a stroke that is still growing. */
export interface GrowingShape extends StrokeShape {
  /** Empty for a single dot. */
  readonly outline: readonly number[];
}

const shapes = new WeakMap<Stroke, StrokeShape>();

export function shapeOf(stroke: Stroke): StrokeShape {
  let shape = shapes.get(stroke);
  if (!shape) {
    const { path, bounds } = buildShape(stroke);
    shape = { path, bounds };
    shapes.set(stroke, shape);
  }
  return shape;
}

/** For a stroke that is still growing: nothing of it is kept. */
export function buildShape(stroke: Stroke): GrowingShape {
  const path = new Path2D();
  const [only] = stroke.points;
  if (only && stroke.points.length === 1) {
    const radius = stroke.width / 2;
    path.arc(only.x, only.y, radius, 0, 2 * Math.PI);
    return {
      path,
      outline: [],
      bounds: {
        left: only.x - radius,
        top: only.y - radius,
        right: only.x + radius,
        bottom: only.y + radius,
      },
    };
  }
  const outline = outlineOf(stroke);
  const { length } = outline;
  if (length === 0) return { path, outline, bounds: boundsOf(outline) };
  let x = outline[0]!;
  let y = outline[1]!;
  // Through the middles between the points and all the way round, so that no corner is left.
  path.moveTo((outline[length - 2]! + x) / 2, (outline[length - 1]! + y) / 2);
  for (let i = 2; i <= length; i += 2) {
    const nextX = outline[i % length]!;
    const nextY = outline[(i + 1) % length]!;
    path.quadraticCurveTo(x, y, (x + nextX) / 2, (y + nextY) / 2);
    x = nextX;
    y = nextY;
  }
  return { path, outline, bounds: boundsOf(outline) };
}

function boundsOf(outline: readonly number[]): Bounds {
  let left = Number.POSITIVE_INFINITY;
  let top = left;
  let right = Number.NEGATIVE_INFINITY;
  let bottom = right;
  for (let i = 0; i < outline.length; i += 2) {
    const x = outline[i]!;
    const y = outline[i + 1]!;
    if (x < left) left = x;
    if (x > right) right = x;
    if (y < top) top = y;
    if (y > bottom) bottom = y;
  }
  return { left, top, right, bottom };
}

/** Where a stroke looks different since its last move: around the pen, however long it is. Undefined for all of it. */
export function boundsOfGrowth(before: GrowingShape, after: GrowingShape): Bounds | undefined {
  const old = before.outline;
  const { outline } = after;
  const shorter = Math.min(old.length, outline.length);
  let start = 0;
  while (start < shorter && old[start] === outline[start]) start++;
  let end = 0;
  while (end < shorter - start && old[old.length - 1 - end] === outline[outline.length - 1 - end]) end++;
  // A point bends the line as far as the second one beside it.
  start -= 4 + (start % 2);
  end -= 4 + (end % 2);
  if (start < 0 || end < 0) return undefined;
  return boundsOf([...old.slice(start, old.length - end), ...outline.slice(start, outline.length - end)]);
}

export function cssColor(color: Argb): string {
  return `rgb(${(color >>> 16) & 255} ${(color >>> 8) & 255} ${color & 255} / ${(color >>> 24) / 255})`;
}

/**
 * Fills one stroke. On a layer of its own the eraser clears, so that whatever lies beneath shows through;
 * on an opaque picture it paints its own white.
 */
export function paintShape(canvas: Canvas2D, stroke: Stroke, shape: StrokeShape, opaque = false): void {
  canvas.globalCompositeOperation = stroke.isEraser && !opaque ? 'destination-out' : 'source-over';
  canvas.fillStyle = cssColor(stroke.color);
  canvas.fill(shape.path, 'nonzero');
}

/** Paints strokes in their order on a transparent canvas of their own. */
export function paintStrokes(canvas: Canvas2D, size: CanvasSize, strokes: readonly Stroke[]): void {
  canvas.save();
  try {
    canvas.beginPath();
    canvas.rect(0, 0, size.width, size.height);
    canvas.clip();
    for (const stroke of strokes) {
      if (stroke.points.length > 0) paintShape(canvas, stroke, shapeOf(stroke));
    }
  } finally {
    canvas.restore();
  }
}
