import type { BoardPoint } from '../records/DrawingCommand';

/** How far apart points stand in a bend, and how far a straight piece may lie off one, in units as drawn. */
const spacing = 2;
const tolerance = 0.25;

/**
 * The way of the finger between the places where it was seen. A fast one leaves them far apart, so its
 * bends are filled up with points on a smooth curve.
 */
export function fingerPath(points: readonly BoardPoint[], scale = 1): readonly BoardPoint[] {
  const [first, second] = points;
  if (!first || !second) return points;
  const path = [first];
  // A curve of a certain bend lies off its chord by an eighth of it.
  const slightBend = (8 * tolerance * scale) ** 2;
  let before = mirrored(second, first);
  let from = first;
  let bendBefore = 0;
  for (let i = 1; i < points.length; i++) {
    const to = points[i]!;
    const after = points[i + 1] ?? mirrored(from, to);
    const bendX = from.x - 2 * to.x + after.x;
    const bendY = from.y - 2 * to.y + after.y;
    const bend = bendX * bendX + bendY * bendY;
    if (bend > slightBend || bendBefore > slightBend) {
      addCurve(path, before, from, to, after, spacing * scale);
    }
    path.push(to);
    before = from;
    from = to;
    bendBefore = bend;
  }
  return path;
}

const mirrored = (point: BoardPoint, at: BoardPoint): BoardPoint => ({
  x: 2 * at.x - point.x,
  y: 2 * at.y - point.y,
});

export const distanceOf = (a: BoardPoint, b: BoardPoint) => Math.sqrt((b.x - a.x) ** 2 + (b.y - a.y) ** 2);

/** Points between `from` and `to`. Each counts by the root of its distance, which keeps sharp corners free of loops. */
function addCurve(
  path: BoardPoint[],
  before: BoardPoint,
  from: BoardPoint,
  to: BoardPoint,
  after: BoardPoint,
  step: number,
): void {
  const length = distanceOf(from, to);
  const pieces = Math.ceil(length / step);
  const first = Math.sqrt(distanceOf(before, from)) || 1;
  const middle = Math.sqrt(length) || 1;
  const last = Math.sqrt(distanceOf(to, after)) || 1;
  const slopes = (a: number, b: number, c: number, d: number) => {
    const way = c - b;
    return [
      way + middle * ((b - a) / first - (c - a) / (first + middle)),
      way + middle * ((d - c) / last - (d - b) / (middle + last)),
    ] as const;
  };
  const [startX, endX] = slopes(before.x, from.x, to.x, after.x);
  const [startY, endY] = slopes(before.y, from.y, to.y, after.y);
  for (let piece = 1; piece < pieces; piece++) {
    const t = piece / pieces;
    const rest = 1 - t;
    const towards = t * t * (3 - 2 * t);
    const start = t * rest * rest;
    const end = -t * t * rest;
    path.push({
      x: from.x + (to.x - from.x) * towards + startX * start + endX * end,
      y: from.y + (to.y - from.y) * towards + startY * start + endY * end,
    });
  }
}
