import type { CanvasSize } from '../records/DrawingData';
import {
  type Bounds,
  boundsOfGrowth,
  buildShape,
  type GrowingShape,
  paintShape,
  shapeOf,
} from './paintStrokes';
import type { Stroke } from './Stroke';

/** More pixels than this can't be told apart under a finger but cost as much again. */
const finestRatio = 3;

/** Whole pixels of the canvas. */
interface PixelBox {
  left: number;
  top: number;
  right: number;
  bottom: number;
}

const empty: PixelBox = {
  left: Number.POSITIVE_INFINITY,
  top: Number.POSITIVE_INFINITY,
  right: Number.NEGATIVE_INFINITY,
  bottom: Number.NEGATIVE_INFINITY,
};

function unite(a: PixelBox, b: PixelBox): PixelBox {
  return {
    left: Math.min(a.left, b.left),
    top: Math.min(a.top, b.top),
    right: Math.max(a.right, b.right),
    bottom: Math.max(a.bottom, b.bottom),
  };
}

const touches = (a: PixelBox, b: PixelBox) =>
  a.left < b.right && b.left < a.right && a.top < b.bottom && b.top < a.bottom;

/**
 * Paints a growing drawing on a canvas element. Finished strokes are kept as a picture;
 * a move repaints only the place around the pen, however much is drawn already.
 */
export class StrokeCanvas {
  private readonly view: CanvasRenderingContext2D;
  /** The picture of the finished strokes. */
  private readonly ink: CanvasRenderingContext2D;
  private painted: Stroke[] = [];
  /** As it stands on the canvas. */
  private open: { readonly stroke: Stroke; readonly shape: GrowingShape } | undefined;
  private scaleX = 1;
  private scaleY = 1;

  constructor(private readonly element: HTMLCanvasElement) {
    this.view = element.getContext('2d')!;
    this.ink = element.ownerDocument.createElement('canvas').getContext('2d')!;
  }

  /** `board` is the size in which strokes come, `shown` the size on screen. */
  resize(board: CanvasSize, shown: CanvasSize, pixelRatio = window.devicePixelRatio): void {
    const ratio = Math.min(finestRatio, Math.max(1, pixelRatio));
    const width = Math.max(1, Math.round(shown.width * ratio));
    const height = Math.max(1, Math.round(shown.height * ratio));
    const scaleX = width / board.width;
    const scaleY = height / board.height;
    const unchanged = width === this.element.width && height === this.element.height;
    if (unchanged && scaleX === this.scaleX && scaleY === this.scaleY) return;
    this.scaleX = scaleX;
    this.scaleY = scaleY;
    for (const canvas of [this.element, this.ink.canvas]) {
      canvas.width = width;
      canvas.height = height;
    }
    this.painted = [];
    this.open = undefined;
  }

  /** Shows the strokes and, above the finished ones, the open one, which may stand at the end of the list. */
  show(strokes: readonly Stroke[], open?: Stroke): void {
    const finished = strokes.length - (open && strokes.at(-1) === open ? 1 : 0);
    const shape = open && open.points.length > 0 ? buildShape(open) : undefined;
    const changed = unite(
      this.paintFinished(strokes, finished),
      this.replaceOpen(open && shape && { stroke: open, shape }),
    );
    const width = changed.right - changed.left;
    const height = changed.bottom - changed.top;
    if (width <= 0 || height <= 0) return;

    const { view } = this;
    view.save();
    // Whole pixels, so that no seam shows.
    view.beginPath();
    view.rect(changed.left, changed.top, width, height);
    view.clip();
    view.clearRect(changed.left, changed.top, width, height);
    view.drawImage(
      this.ink.canvas,
      changed.left,
      changed.top,
      width,
      height,
      changed.left,
      changed.top,
      width,
      height,
    );
    if (open && shape) {
      view.scale(this.scaleX, this.scaleY);
      paintShape(view, open, shape);
    }
    view.restore();
  }

  /** Answers where the open stroke looks different now. */
  private replaceOpen(next: StrokeCanvas['open']): PixelBox {
    const before = this.open;
    this.open = next;
    const isSamePen =
      before?.stroke.color === next?.stroke.color && before?.stroke.isEraser === next?.stroke.isEraser;
    if (before && next && isSamePen) {
      const growth = boundsOfGrowth(before.shape, next.shape);
      if (growth) return this.boxOf(growth);
    }
    return unite(
      before ? this.boxOf(before.shape.bounds) : empty,
      next ? this.boxOf(next.shape.bounds) : empty,
    );
  }

  /** Brings the picture of the finished strokes up to date and answers where it changed. */
  private paintFinished(strokes: readonly Stroke[], count: number): PixelBox {
    const { painted } = this;
    let kept = Math.min(painted.length, count);
    // Strokes only ever come and go at the end, so one that is the same has the same ones below it.
    while (kept > 0 && painted[kept - 1] !== strokes[kept - 1]) kept--;
    let changed = empty;
    for (const gone of painted.splice(kept)) changed = unite(changed, this.boxOf(shapeOf(gone).bounds));
    if (changed !== empty) this.repaint(changed, painted);
    for (const stroke of strokes.slice(kept, count)) {
      painted.push(stroke);
      const shape = shapeOf(stroke);
      this.fill(stroke);
      changed = unite(changed, this.boxOf(shape.bounds));
    }
    return changed;
  }

  /** Paints one place anew from the kept outlines. Whole pixels, so that no seam shows. */
  private repaint(box: PixelBox, strokes: readonly Stroke[]): void {
    const { ink } = this;
    ink.save();
    ink.beginPath();
    ink.rect(box.left, box.top, box.right - box.left, box.bottom - box.top);
    ink.clip();
    ink.clearRect(box.left, box.top, box.right - box.left, box.bottom - box.top);
    for (const stroke of strokes) if (touches(this.boxOf(shapeOf(stroke).bounds), box)) this.fill(stroke);
    ink.restore();
  }

  private fill(stroke: Stroke): void {
    const { ink } = this;
    ink.save();
    ink.scale(this.scaleX, this.scaleY);
    paintShape(ink, stroke, shapeOf(stroke));
    ink.restore();
  }

  private boxOf(bounds: Bounds): PixelBox {
    // One pixel more for the soft edge.
    return {
      left: Math.max(0, Math.floor(bounds.left * this.scaleX) - 1),
      top: Math.max(0, Math.floor(bounds.top * this.scaleY) - 1),
      right: Math.min(this.element.width, Math.ceil(bounds.right * this.scaleX) + 1),
      bottom: Math.min(this.element.height, Math.ceil(bounds.bottom * this.scaleY) + 1),
    };
  }
}
