import type { BoardPoint } from '../records/DrawingCommand';
import { distanceOf, fingerPath } from './fingerPath';
import type { Stroke } from './Stroke';

export interface StrokeOptions {
  readonly size: number;
  /** How much the line is smoothed: 0 follows the finger exactly. */
  readonly streamline: number;
}

/** A place on the smoothed path of the pen. */
export interface SmoothedPoint extends BoardPoint {
  /** Unit vector back to the point before. */
  vectorX: number;
  vectorY: number;
  readonly distance: number;
  /** Length of the path up to here. */
  readonly runningLength: number;
}

/** Thin pens are smoothed strongly, wide ones follow the finger closely. */
const streamlineByWidth: readonly [upTo: number, streamline: number][] = [
  [5, 0.9],
  [10, 0.85],
  [15, 0.75],
  [20, 0.6],
  [30, 0.3],
  [Number.POSITIVE_INFINITY, 0.2],
];

const strokeOptionsCache = new Map<number, StrokeOptions>();

export function strokeOptionsForWidth(width: number): StrokeOptions {
  let options = strokeOptionsCache.get(width);
  if (!options) {
    const streamline = streamlineByWidth.find(([upTo]) => width <= upTo)?.[1] ?? 0.2;
    options = { size: width, streamline };
    strokeOptionsCache.set(width, options);
  }
  return options;
}

/** The first bit of a line trembles for as long as the pen is wide, but no longer than this. In units as drawn. */
const longestStart = 3;
/** Over this way before its end it comes up to the finger, so that small circles close. */
const lastWay = 6;

/**
 * Draws the raw points towards a smooth path and drops the jitter at its start. It is smoothed by its length, in
 * steps of one unit as drawn, so that it comes out alike however fast the finger was.
 */
export function strokePoints(
  points: readonly BoardPoint[],
  size: number,
  streamline: number,
  scale = 1,
): SmoothedPoint[] {
  const first = points[0];
  if (!first) return [];
  const input = points.length > 1 ? points : [first, { x: first.x + 1, y: first.y + 1 }];
  const last = input.length - 1;
  const pull = 0.15 + (1 - streamline) * 0.85;
  const start = Math.min(size, longestStart * scale);

  let lagging = last;
  for (let way = 0; lagging > 0 && way < lastWay * scale; lagging--)
    way += distanceOf(input[lagging - 1]!, input[lagging]!);

  const path: SmoothedPoint[] = [
    { x: first.x, y: first.y, vectorX: 1, vectorY: 1, distance: 0, runningLength: 0 },
  ];
  let { x: previousX, y: previousY } = first;
  let hasStarted = false;
  let runningLength = 0;
  for (let i = 1; i <= last; i++) {
    const raw = input[i]!;
    const steps = distanceOf(input[i - 1]!, raw) / scale;
    let share = steps > 1 ? 1 - (1 - pull) ** steps : pull;
    // The last point is where the finger is, to the pixel.
    if (i > lagging) share += (1 - share) * ((i - lagging) / (last - lagging));
    const x = previousX + (raw.x - previousX) * share;
    const y = previousY + (raw.y - previousY) * share;
    if (x === previousX && y === previousY) continue;
    const backX = previousX - x;
    const backY = previousY - y;
    const distance = Math.sqrt(backX * backX + backY * backY);
    runningLength += distance;
    if (i < last && !hasStarted) {
      if (runningLength < start) continue;
      hasStarted = true;
    }
    path.push({ x, y, vectorX: backX / distance, vectorY: backY / distance, distance, runningLength });
    previousX = x;
    previousY = y;
  }
  const second = path[1];
  if (second) {
    path[0]!.vectorX = second.vectorX;
    path[0]!.vectorY = second.vectorY;
  }
  return path;
}

/** The last bit of a path trembles; side points this close to its end are left out. In units as drawn. */
const noiseLength = 3;
const capStep = 1 / 13;
const endCapStep = 1 / 29;
/** Side points stand at least this part of the width apart; fewer would show as edges in a wide bend. */
const sideSpacing = 0.2;
/** A turn sharper than this, as the cosine of its angle, gets a round corner. */
const sharpTurn = 0.5;

/** Adds the point turned around a centre, for each step of a part of a full or half turn. */
function addArc(
  outline: BoardPoint[],
  fromX: number,
  fromY: number,
  center: BoardPoint,
  angle: number,
  step: number,
  first: number,
): void {
  const x = fromX - center.x;
  const y = fromY - center.y;
  for (let t = first; t <= 1; t += step) {
    const cos = Math.cos(angle * t);
    const sin = Math.sin(angle * t);
    outline.push({ x: center.x + x * cos - y * sin, y: center.y + x * sin + y * cos });
  }
}

/** The closed outline of a line with round ends and round corners; the first point is not repeated. */
export function strokeOutline(path: readonly SmoothedPoint[], size: number, scale = 1): BoardPoint[] {
  const first = path[0];
  if (!first || size < 0) return [];
  const last = path[path.length - 1]!;
  const radius = Math.max(0.01, size / 2);
  const spacing = (size * sideSpacing) ** 2;
  const total = last.runningLength;
  const endNoise = noiseLength * scale;

  if (total < endNoise) {
    const dot: BoardPoint[] = [];
    const lastX = path.length > 1 ? last.x : first.x + 1;
    const lastY = path.length > 1 ? last.y : first.y + 1;
    const length = Math.hypot(first.x - lastX, first.y - lastY) || 1;
    const startX = first.x - ((first.y - lastY) / length) * radius;
    const startY = first.y + ((first.x - lastX) / length) * radius;
    addArc(dot, startX, startY, first, 2 * Math.PI, capStep, capStep);
    return dot;
  }

  const left: BoardPoint[] = [];
  const right: BoardPoint[] = [];
  let acceptedLeft: BoardPoint = first;
  let acceptedRight: BoardPoint = first;
  let { vectorX: previousX, vectorY: previousY } = first;
  for (let i = 0; i < path.length - 1; i++) {
    const point = path[i]!;
    if (total - point.runningLength < endNoise) break;
    const { vectorX, vectorY } = point;
    const { vectorX: nextX, vectorY: nextY } = path[i + 1]!;
    const straightness = vectorX * nextX + vectorY * nextY;

    if (straightness < sharpTurn) {
      const offsetX = previousY * radius;
      const offsetY = -previousX * radius;
      addArc(left, point.x - offsetX, point.y - offsetY, point, Math.PI, capStep, 0);
      addArc(right, point.x + offsetX, point.y + offsetY, point, -Math.PI, capStep, 0);
      acceptedLeft = left[left.length - 1]!;
      acceptedRight = right[right.length - 1]!;
      continue;
    }

    const offsetX = (nextY + (vectorY - nextY) * straightness) * radius;
    const offsetY = -(nextX + (vectorX - nextX) * straightness) * radius;
    const leftX = point.x - offsetX;
    const leftY = point.y - offsetY;
    if (i === 0 || (leftX - acceptedLeft.x) ** 2 + (leftY - acceptedLeft.y) ** 2 > spacing) {
      acceptedLeft = { x: leftX, y: leftY };
      left.push(acceptedLeft);
    }
    const rightX = point.x + offsetX;
    const rightY = point.y + offsetY;
    if (i === 0 || (rightX - acceptedRight.x) ** 2 + (rightY - acceptedRight.y) ** 2 > spacing) {
      acceptedRight = { x: rightX, y: rightY };
      right.push(acceptedRight);
    }
    previousX = vectorX;
    previousY = vectorY;
  }

  const startRight = right[0]!;
  const endLeft = left[left.length - 1]!;
  const endRight = right[right.length - 1]!;
  let endX = last.x - (endLeft.x + endRight.x) / 2;
  let endY = last.y - (endLeft.y + endRight.y) / 2;
  const length = Math.hypot(endX, endY);
  // The finger can stand exactly between the last side points; the path's own direction serves then.
  endX = length ? endX / length : -last.vectorX;
  endY = length ? endY / length : -last.vectorY;

  const outline = left;
  addArc(outline, last.x + endY * radius, last.y - endX * radius, last, 3 * Math.PI, endCapStep, 0);
  for (let i = right.length - 1; i >= 0; i--) outline.push(right[i]!);
  addArc(outline, startRight.x, startRight.y, first, Math.PI, capStep, capStep);
  return outline;
}

/** Smoothed as when it was drawn, so that a board of any size shows the same line. */
export function outlineOf({ points, width, penSize }: Stroke): BoardPoint[] {
  const { streamline } = strokeOptionsForWidth(penSize);
  const scale = penSize ? width / penSize : 1;
  return strokeOutline(strokePoints(fingerPath(points, scale), width, streamline, scale), width, scale);
}
