import type { BoardPoint } from '../records/DrawingCommand';

/**
 * How far apart a careful finger is seen, in units as drawn: it takes its time in bends tighter than this radius.
 * The smoothing counts points, so a fast finger needs as many.
 */
const spacing = 2;
const bendSpacing = 0.75;
const tightBend = 30;

/** Used again for each line, since making room for thousands of points takes longer than finding them. */
let pointBuffer = new Float64Array(8192);

/**
 * The way of the finger between the places where it was seen, as x and y in turn. A fast one leaves them far
 * apart, so a smooth curve through them is filled up with points. Good until the next call. A part of the way
 * runs as it does in the whole.
 */
export function fingerPath(
  points: readonly BoardPoint[],
  scale = 1,
  start = 0,
  upTo = points.length - 1,
): Float64Array {
  let path = pointBuffer;
  // How the way bends at the start depends on the point before it.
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
  // Each piece counts by the root of its length, which keeps sharp corners free of loops.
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
    // Both ends go on bending as the line does beside them, so that a ring closes round.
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
