import type { BoardPoint } from '../records/DrawingCommand';

/**
 * Distance between the positions of a slow finger, in units of the original drawing. In bends with a radius below
 * `tightBend` it is `bendSpacing`. The smoothing counts points, so a fast finger's path is filled up to the same density.
 */
const spacing = 2;
const bendSpacing = 0.75;
const tightBend = 30;

/** Reused for every stroke: allocating it takes longer than computing the points. */
let pointBuffer = new Float64Array(8192);

/**
 * Returns a smooth curve through the finger's positions as x and y in turn. A fast finger leaves large gaps, which
 * are filled with points. The result is valid until the next call. A part of a path has the same points as in the
 * whole path.
 */
export function fingerPath(
  points: readonly BoardPoint[],
  scale = 1,
  start = 0,
  upTo = points.length - 1,
): Float64Array {
  let path = pointBuffer;
  // The curve at the start depends on the previous point.
  const first = Math.max(0, start - 1);
  let from = points[first];
  if (!from) return path.subarray(0, 0);
  path[0] = from.x;
  path[1] = from.y;
  let end = 2;
  const tight = (tightBend * scale) ** 2;
  const piecesPerUnit = 1 / (scale * spacing);
  const tightPiecesPerUnit = 1 / (scale * bendSpacing);
  let to = points[first + 1] ?? from;
  let wayX = to.x - from.x;
  let wayY = to.y - from.y;
  let length = Math.sqrt(wayX * wayX + wayY * wayY);
  // Each segment is weighted by the square root of its length, which avoids loops at sharp corners.
  let time = Math.sqrt(length) || 1;
  let meanX = wayX / time;
  let meanY = wayY / time;
  let speedX = meanX;
  let speedY = meanY;
  for (let i = first + 1; i <= upTo; i++) {
    const after = points[i + 1] ?? to;
    const nextX = after.x - to.x;
    const nextY = after.y - to.y;
    const nextLength = Math.sqrt(nextX * nextX + nextY * nextY);
    const nextTime = Math.sqrt(nextLength) || 1;
    const perTime = 1 / nextTime;
    const nextMeanX = nextX * perTime;
    const nextMeanY = nextY * perTime;
    // At both ends the curve continues the bend next to it, so that a ring closes smoothly.
    let endSpeedX = 2 * meanX - speedX;
    let endSpeedY = 2 * meanY - speedY;
    if (after !== to) {
      const perBoth = 1 / (time + nextTime);
      endSpeedX = meanX + nextMeanX - (wayX + nextX) * perBoth;
      endSpeedY = meanY + nextMeanY - (wayY + nextY) * perBoth;
    }
    if (i === 1) {
      speedX = 2 * meanX - endSpeedX;
      speedY = 2 * meanY - endSpeedY;
    }

    const startX = speedX * time;
    const startY = speedY * time;
    const cubicX = startX + endSpeedX * time - 2 * wayX;
    const cubicY = startY + endSpeedY * time - 2 * wayY;
    const squareX = wayX - startX - cubicX;
    const squareY = wayY - startY - cubicY;
    const bendX = endSpeedX - speedX;
    const bendY = endSpeedY - speedY;
    const isTight = (bendX * bendX + bendY * bendY) * tight > length * length * length;
    const pieces = Math.ceil(length * (isTight ? tightPiecesPerUnit : piecesPerUnit)) || 1;
    if (end + 2 * pieces > path.length) {
      pointBuffer = new Float64Array(2 * (end + 2 * pieces));
      pointBuffer.set(path);
      path = pointBuffer;
    }
    const { x, y } = from;
    const share = 1 / pieces;
    for (let piece = 1; piece < pieces; piece++) {
      const t = piece * share;
      path[end++] = x + t * (startX + t * (squareX + t * cubicX));
      path[end++] = y + t * (startY + t * (squareY + t * cubicY));
    }
    if (i === start) end = 0;
    path[end++] = to.x;
    path[end++] = to.y;

    from = to;
    to = after;
    wayX = nextX;
    wayY = nextY;
    length = nextLength;
    time = nextTime;
    meanX = nextMeanX;
    meanY = nextMeanY;
    speedX = endSpeedX;
    speedY = endSpeedY;
  }
  return path.subarray(0, end);
}
