import type { BoardPoint } from '../records/DrawingCommand';
import { type Stroke, scaleOf } from './Stroke';
import { type LineStart, outlineOf } from './strokeOutline';

/** A rectangle in board units. */
export interface Bounds {
  readonly left: number;
  readonly top: number;
  readonly right: number;
  readonly bottom: number;
}

/** A part of a stroke, as a path that can be filled. */
export interface InkPiece {
  readonly path: Path2D;
  readonly bounds: Bounds;
  /** Empty for a single dot. */
  readonly outline: readonly number[];
}

/** Length of the finger's path in one piece, in units of the original drawing. */
const pieceLength = 160;
/** A slow finger leaves many points on a short path, and each move computes the last piece again. */
const maxPiecePoints = 400;

/**
 * The outline of one stroke in round-ended pieces. Only the last piece changes while the stroke grows, so a move
 * costs the same however long the stroke is. The pieces are the same on boards of every size.
 */
export class InkLine {
  /** Finished pieces, oldest first. */
  readonly settled: InkPiece[] = [];
  private readonly points: readonly BoardPoint[];
  private readonly scale: number;
  private start: LineStart = { index: 0 };
  /** Index of the point up to which the path has been measured. */
  private measured = 0;
  private way = 0;
  private last?: { readonly count: number; readonly piece: InkPiece };

  constructor(private readonly stroke: Stroke) {
    this.points = stroke.points;
    this.scale = scaleOf(stroke);
  }

  /** True if this was built for the stroke or for an earlier, shorter state of it. */
  isOf({ points, width, penSize }: Stroke): boolean {
    return points === this.points && width === this.stroke.width && penSize === this.stroke.penSize;
  }

  /** Builds the next finished piece. Returns false if the stroke isn't long enough yet. */
  settleNext(): boolean {
    const { points } = this;
    const isLongEnough = () =>
      this.way >= pieceLength * this.scale || this.measured - this.start.index >= maxPiecePoints;
    // The curve at a point depends on the next point, so the last points can't be finished yet.
    while (this.measured < points.length - 2 && !isLongEnough()) {
      const from = points[this.measured++]!;
      const to = points[this.measured]!;
      this.way += Math.hypot(to.x - from.x, to.y - from.y);
    }
    if (!isLongEnough()) return false;
    const { outline, end } = outlineOf(this.stroke, this.start, this.measured);
    this.settled.push(newPiece(outline));
    this.start = end;
    this.way = 0;
    return true;
  }

  /** The unfinished piece at the finger. */
  get end(): InkPiece {
    while (this.settleNext());
    const { length } = this.points;
    if (this.last?.count !== length) {
      const [only] = this.points;
      const piece =
        only && length === 1
          ? dot(only, this.stroke.width / 2)
          : newPiece(outlineOf(this.stroke, this.start).outline);
      this.last = { count: length, piece };
    }
    return this.last.piece;
  }

  /** All pieces, oldest first, built on demand. */
  *pieces(): Generator<InkPiece> {
    for (let i = 0; i < this.settled.length || this.settleNext(); i++) yield this.settled[i]!;
    if (this.points.length > 0) yield this.end;
  }
}

const lines = new WeakMap<Stroke['points'], InkLine>();

/**
 * Returns the cached outline of a stroke. It is reused while the stroke grows, since the points stay the same array.
 */
export function inkOf(stroke: Stroke): InkLine {
  let line = lines.get(stroke.points);
  if (!line?.isOf(stroke)) {
    line = new InkLine(stroke);
    lines.set(stroke.points, line);
  }
  return line;
}

function dot({ x, y }: BoardPoint, radius: number): InkPiece {
  const path = new Path2D();
  path.arc(x, y, radius, 0, 2 * Math.PI);
  const bounds = { left: x - radius, top: y - radius, right: x + radius, bottom: y + radius };
  return { path, bounds, outline: [] };
}

function newPiece(outline: readonly number[]): InkPiece {
  return { path: smoothPath(outline), bounds: boundsOf(outline), outline };
}

/** Curves through the midpoints between the outline's points, so that no corner is left. */
function smoothPath(outline: readonly number[]): Path2D {
  const path = new Path2D();
  const { length } = outline;
  if (length === 0) return path;
  let x = outline[0]!;
  let y = outline[1]!;
  path.moveTo((outline[length - 2]! + x) / 2, (outline[length - 1]! + y) / 2);
  for (let i = 2; i <= length; i += 2) {
    const nextX = outline[i % length]!;
    const nextY = outline[(i + 1) % length]!;
    path.quadraticCurveTo(x, y, (x + nextX) / 2, (y + nextY) / 2);
    x = nextX;
    y = nextY;
  }
  return path;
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

/**
 * Returns the area in which two states of a piece differ, normally around the pen. Undefined if everything may
 * differ.
 */
export function boundsOfGrowth(before: InkPiece, after: InkPiece): Bounds | undefined {
  const old = before.outline;
  const { outline } = after;
  const shorter = Math.min(old.length, outline.length);
  let start = 0;
  while (start < shorter && old[start] === outline[start]) start++;
  let end = 0;
  while (end < shorter - start && old[old.length - 1 - end] === outline[outline.length - 1 - end]) end++;
  // A point changes the curve up to its second neighbour on each side.
  start -= 4 + (start % 2);
  end -= 4 + (end % 2);
  if (start < 0 || end < 0) return undefined;
  return boundsOf([...old.slice(start, old.length - end), ...outline.slice(start, outline.length - end)]);
}
