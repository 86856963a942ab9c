import type { CanvasSize } from '../records/DrawingData';
import { type Bounds, boundsOfGrowth, type InkPiece, inkOf } from './InkLine';
import { paintPiece } from './paintPiece';
import type { Stroke } from './Stroke';

/** Canvas pixels per CSS pixel. More look no sharper but take longer to paint. */
const maxPixelRatio = 3;

/** In whole canvas pixels. */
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

function copyBox(from: HTMLCanvasElement, to: CanvasRenderingContext2D, box: PixelBox): void {
  const { left, top } = box;
  const width = box.right - left;
  const height = box.bottom - top;
  to.clearRect(left, top, width, height);
  if (width > 0 && height > 0) to.drawImage(from, left, top, width, height, left, top, width, height);
}

/** The pieces of a stroke that are painted on the stored picture. */
interface Inked {
  readonly stroke: Stroke;
  readonly pieces: InkPiece[];
}

const isSamePen = (a: Stroke | undefined, b: Stroke | undefined) =>
  a?.color === b?.color && a?.isEraser === b?.isEraser;

/**
 * Paints a growing drawing on a canvas element. Finished parts are stored as a picture, so a move repaints only the
 * area around the pen, however large the drawing is.
 */
export class StrokeCanvas {
  private readonly view: CanvasRenderingContext2D;
  /** The stored picture of everything that no longer changes. */
  private readonly ink: CanvasRenderingContext2D;
  private inked: Inked[] = [];
  /** The unfinished end of the open stroke, as it was last painted. */
  private end: { readonly stroke: Stroke; readonly piece: InkPiece } | undefined;
  private scaleX = 1;
  private scaleY = 1;

  /**
   * With `isLive`, browsers that support it paint without waiting for the next frame, so that the line keeps up with
   * the finger.
   */
  constructor(
    private readonly element: HTMLCanvasElement,
    isLive = false,
  ) {
    this.view = element.getContext('2d', { desynchronized: isLive })!;
    this.ink = element.ownerDocument.createElement('canvas').getContext('2d')!;
  }

  /** `board` is the coordinate size of the strokes, `shown` the size on screen. */
  resize(board: CanvasSize, shown: CanvasSize, pixelRatio = window.devicePixelRatio): void {
    const ratio = Math.min(maxPixelRatio, Math.max(1, pixelRatio));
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
    this.inked = [];
    this.end = undefined;
  }

  /** Paints the strokes, with the open one on top. The open stroke may be the last of the list. */
  show(strokes: readonly Stroke[], open?: Stroke): void {
    const finished = strokes.length - (open && strokes.at(-1) === open ? 1 : 0);
    const end = open && open.points.length > 0 ? { stroke: open, piece: inkOf(open).end } : undefined;
    const changed = unite(this.updateInk(strokes, finished, end?.stroke), this.replaceEnd(end));
    if (changed.right > changed.left && changed.bottom > changed.top) this.paint(changed);
  }

  /** Repaints everything, for when the browser may have discarded the canvas. */
  refresh(): void {
    this.paint(this.whole);
  }

  private get whole(): PixelBox {
    return { left: 0, top: 0, right: this.element.width, bottom: this.element.height };
  }

  private paint(box: PixelBox): void {
    const { view, end } = this;
    view.save();
    // Clips to whole pixels, so that no seam shows.
    view.beginPath();
    view.rect(box.left, box.top, box.right - box.left, box.bottom - box.top);
    view.clip();
    copyBox(this.ink.canvas, view, box);
    if (end) this.fill(view, end.stroke, end.piece);
    view.restore();
  }

  /** Replaces the end of the open stroke. Returns the area that has to be repainted. */
  private replaceEnd(next: StrokeCanvas['end']): PixelBox {
    const before = this.end;
    this.end = next;
    if (before && next && isSamePen(before.stroke, next.stroke)) {
      const growth = boundsOfGrowth(before.piece, next.piece);
      if (growth) return this.boxOf(growth);
    }
    return unite(
      before ? this.boxOf(before.piece.bounds) : empty,
      next ? this.boxOf(next.piece.bounds) : empty,
    );
  }

  /** Updates the stored picture. Returns the area that has changed. */
  private updateInk(strokes: readonly Stroke[], finished: number, open: Stroke | undefined): PixelBox {
    const { inked } = this;
    const count = finished + (open ? 1 : 0);
    const strokeAt = (index: number) => (index < finished ? strokes[index]! : open!);
    const piecesAt = (index: number) => {
      const line = inkOf(strokeAt(index));
      return index < finished ? [...line.pieces()] : line.settled;
    };
    const isKept = (index: number) => {
      const { stroke, pieces } = inked[index]!;
      const now = strokeAt(index);
      if (stroke.points !== now.points || !isSamePen(stroke, now)) return false;
      return pieces.length === 0 || piecesAt(index)[pieces.length - 1] === pieces.at(-1);
    };
    let kept = Math.min(inked.length, count);
    // Strokes are only added and removed at the end, so below an unchanged stroke everything is unchanged.
    while (kept > 0 && !isKept(kept - 1)) kept--;
    let changed = empty;
    for (const { pieces } of inked.splice(kept))
      for (const { bounds } of pieces) changed = unite(changed, this.boxOf(bounds));
    if (changed !== empty) changed = this.repaint(changed);
    // Starts with the last unchanged stroke, since it may have grown.
    for (let i = Math.max(0, kept - 1); i < count; i++) {
      inked[i] ??= { stroke: strokeAt(i), pieces: [] };
      const { stroke, pieces } = inked[i]!;
      for (const piece of piecesAt(i).slice(pieces.length)) {
        pieces.push(piece);
        this.fill(this.ink, stroke, piece);
        changed = unite(changed, this.boxOf(piece.bounds));
      }
    }
    return changed;
  }

  /**
   * Repaints an area of the stored picture from the cached outlines. Returns the area of the visible canvas that has
   * to be repainted as well. Clipped pieces get slightly different edges, so whole pieces are painted on the visible
   * canvas first and the area is copied from there.
   */
  private repaint(box: PixelBox): PixelBox {
    const { view, element, whole } = this;
    view.clearRect(0, 0, whole.right, whole.bottom);
    for (const { stroke, pieces } of this.inked)
      for (const piece of pieces) if (touches(this.boxOf(piece.bounds), box)) this.fill(view, stroke, piece);
    copyBox(element, this.ink, box);
    return whole;
  }

  private fill(canvas: CanvasRenderingContext2D, stroke: Stroke, piece: InkPiece): void {
    canvas.save();
    canvas.scale(this.scaleX, this.scaleY);
    paintPiece(canvas, stroke, piece);
    canvas.restore();
  }

  private boxOf(bounds: Bounds): PixelBox {
    // One extra pixel for the antialiased edge.
    return {
      left: Math.max(0, Math.floor(bounds.left * this.scaleX) - 1),
      top: Math.max(0, Math.floor(bounds.top * this.scaleY) - 1),
      right: Math.min(this.element.width, Math.ceil(bounds.right * this.scaleX) + 1),
      bottom: Math.min(this.element.height, Math.ceil(bounds.bottom * this.scaleY) + 1),
    };
  }
}
