import { fingerPath } from './fingerPath';
import { type Stroke, scaleOf } from './Stroke';

/** Where a part of a stroke ends and the next part starts. */
export interface LineStart {
  /** Index of the finger's point. */
  readonly index: number;
  /** The end of the smoothed path. Undefined at the start of a stroke. */
  readonly path?: { readonly x: number; readonly y: number; readonly length: number };
}

export interface StrokeOptions {
  readonly size: number;
  /** Smoothing from 0 (follows the finger exactly) to 1. */
  readonly streamline: number;
}

/** The smoothed path of the pen. */
export interface SmoothedPath {
  /** For each point x, y and the unit vector back to the previous point. */
  readonly points: Float64Array;
  /**
   * Length of the path at which the initial jitter ended. Less than the pen's width if the stroke is shorter than
   * that.
   */
  readonly begun: number;
  /** True if this continues an earlier part of the stroke. */
  readonly isPart: boolean;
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

/** Reused for every stroke: allocating it takes longer than smoothing the points. */
let pointBuffer = new Float64Array(0);

/**
 * Smooths the points (x and y in turn) and drops the jitter at the start. The result is valid until the next call.
 * `start` is the end of the previous part of the stroke; `goesOn` says that another part follows.
 */
export function strokePoints(
  points: Float64Array,
  size: number,
  streamline: number,
  start?: LineStart['path'],
  goesOn = false,
): SmoothedPath {
  if (points.length === 0) return { points, begun: 0, isPart: false };
  const input =
    points.length > 2 ? points : Float64Array.of(points[0]!, points[1]!, points[0]! + 1, points[1]! + 1);
  const last = goesOn ? input.length : input.length - 2;
  const pull = 0.15 + (1 - streamline) * 0.85;
  if (pointBuffer.length < 2 * input.length) pointBuffer = new Float64Array(4 * input.length);
  const path = pointBuffer;
  let previousX = start?.x ?? input[0]!;
  let previousY = start?.y ?? input[1]!;
  path.set([previousX, previousY, 1, 1]);
  let end = 4;

  let i = 2;
  let begun = start?.length ?? 0;
  // Skips the jitter at the start.
  while (begun < size && i < input.length) {
    const share = i === last ? 1 : pull;
    begun += Math.hypot(input[i]! - previousX, input[i + 1]! - previousY) * share;
    if (begun >= size || i === last) break;
    i += 2;
  }
  // The last point isn't smoothed, so that the line ends exactly at the finger.
  for (const [until, share] of [
    [last, pull],
    [input.length, 1],
  ] as const) {
    const rest = 1 - share;
    for (; i < until; i += 2) {
      const x = previousX * rest + input[i]! * share;
      const y = previousY * rest + input[i + 1]! * share;
      const backX = previousX - x;
      const backY = previousY - y;
      const square = backX * backX + backY * backY;
      if (square === 0) continue;
      const unit = 1 / Math.sqrt(square);
      path[end] = x;
      path[end + 1] = y;
      path[end + 2] = backX * unit;
      path[end + 3] = backY * unit;
      end += 4;
      previousX = x;
      previousY = y;
    }
  }
  if (end > 4) path.copyWithin(2, 6, 8);
  return { points: path.subarray(0, end), begun, isPart: (start?.length ?? 0) > 0 };
}

/** The end of a path jitters, so side points this close to it are left out. In units of the original drawing. */
const noiseLength = 3;
/**
 * Largest distance between side points, in units of the original drawing. Normally it is half the width; with the
 * widest pen that would leave gaps in wavy lines.
 */
const maxSide = 14;

/**
 * Below this cosine between two steps of the path they count as a bend. The lists are the steps in which the sides
 * turn there.
 */
const sharpBend = 0.9;
const bendSteps = [0, 0.5, 1];
const wideBendSteps = [0, 0.25, 0.5, 0.75, 1];
/**
 * Pens wider than this, in units of the original drawing, get a side point more wherever the cosine between the
 * directions of two side points falls below `roundSides`. Without it their tips look cut off.
 */
const widePen = 10;
const roundSides = 0.97;

/** Returns cosine and sine for each step of a turn. */
function turn(angle: number, step: number, first: number): number[] {
  const steps: number[] = [];
  for (let t = first; t <= 1; t += step) steps.push(Math.cos(angle * t), Math.sin(angle * t));
  return steps;
}
const leftCorner = turn(Math.PI, 1 / 13, 0);
const rightCorner = turn(-Math.PI, 1 / 13, 0);
const startCap = turn(Math.PI, 1 / 13, 1 / 13);
const endCap = turn(3 * Math.PI, 1 / 29, 0);
const dot = turn(2 * Math.PI, 1 / 13, 1 / 13);

/** Adds the point at offset (x, y) from the centre, rotated by each of the steps. Returns the outline's new end. */
function addArc(
  outline: number[],
  end: number,
  centerX: number,
  centerY: number,
  x: number,
  y: number,
  steps: readonly number[],
): number {
  let next = end;
  for (let i = 0; i < steps.length; i += 2) {
    const cos = steps[i]!;
    const sin = steps[i + 1]!;
    outline[next++] = centerX + x * cos - y * sin;
    outline[next++] = centerY + x * sin + y * cos;
  }
  return next;
}

/** Returns the index in the path at which the side points end. */
function endOfSides({ points, begun, isPart }: SmoothedPath, noise: number): number {
  // Even a very short part needs side points, so that it meets the previous part.
  const least = isPart ? 4 : 0;
  let end = points.length - 4;
  for (let rest = 0; end > least; end -= 4) {
    const way = Math.hypot(points[end]! - points[end - 4]!, points[end + 1]! - points[end - 3]!);
    rest += end > 4 ? way : begun;
    if (rest >= noise) break;
  }
  return end;
}

/** Reused for every stroke, like `pointBuffer`. */
const leftSide: number[] = [];
const rightSide: number[] = [];

/**
 * Returns the closed outline of a stroke with round ends and corners, as x and y in turn. The first point isn't
 * repeated. With `goesOn` the end of the path isn't treated as jitter.
 */
export function strokeOutline(path: SmoothedPath, size: number, scale = 1, goesOn = false): number[] {
  const { points } = path;
  if (points.length === 0 || size < 0) return [];
  const firstX = points[0]!;
  const firstY = points[1]!;
  const last = points.length - 4;
  const lastX = last ? points[last]! : firstX + 1;
  const lastY = last ? points[last + 1]! : firstY + 1;
  const radius = Math.max(0.01, size / 2);
  const spacing = Math.min(size * 0.5, maxSide * scale) ** 2;
  const isWide = size > widePen * scale;
  const sidesEnd = endOfSides(path, goesOn ? 0 : noiseLength * scale);

  const left = leftSide;
  const right = rightSide;
  let leftEnd = 0;
  let rightEnd = 0;
  let leftX = firstX;
  let leftY = firstY;
  let rightX = firstX;
  let rightY = firstY;
  let previousX = points[2]!;
  let previousY = points[3]!;
  let sideX = previousX;
  let sideY = previousY;
  let nextX = previousX;
  let nextY = previousY;
  for (let i = 0; i < sidesEnd; i += 4) {
    const x = points[i]!;
    const y = points[i + 1]!;
    const backX = nextX;
    const backY = nextY;
    nextX = points[i + 6]!;
    nextY = points[i + 7]!;
    const straightness = backX * nextX + backY * nextY;

    if (straightness < sharpBend) {
      if (straightness < 0) {
        const offsetX = previousY * radius;
        const offsetY = -previousX * radius;
        leftEnd = addArc(left, leftEnd, x, y, -offsetX, -offsetY, leftCorner);
        rightEnd = addArc(right, rightEnd, x, y, offsetX, offsetY, rightCorner);
        leftX = left[leftEnd - 2]!;
        leftY = left[leftEnd - 1]!;
        rightX = right[rightEnd - 2]!;
        rightY = right[rightEnd - 1]!;
        continue;
      }

      // The sides turn with the line; otherwise wide pens get slanted tips.
      for (const share of isWide ? wideBendSteps : bendSteps) {
        const acrossX = backY + (nextY - backY) * share;
        const acrossY = -(backX + (nextX - backX) * share);
        const reach = radius / Math.sqrt(acrossX * acrossX + acrossY * acrossY);
        left[leftEnd++] = x - acrossX * reach;
        left[leftEnd++] = y - acrossY * reach;
        right[rightEnd++] = x + acrossX * reach;
        right[rightEnd++] = y + acrossY * reach;
      }
      leftX = left[leftEnd - 2]!;
      leftY = left[leftEnd - 1]!;
      rightX = right[rightEnd - 2]!;
      rightY = right[rightEnd - 1]!;
      previousX = backX;
      previousY = backY;
      continue;
    }

    const offsetX = (nextY + (backY - nextY) * straightness) * radius;
    const offsetY = -(nextX + (backX - nextX) * straightness) * radius;
    const hasTurned = i === 0 || (isWide && sideX * nextX + sideY * nextY < roundSides);
    if (hasTurned) {
      sideX = nextX;
      sideY = nextY;
    }
    if (hasTurned || (x - offsetX - leftX) ** 2 + (y - offsetY - leftY) ** 2 > spacing) {
      leftX = x - offsetX;
      leftY = y - offsetY;
      left[leftEnd++] = leftX;
      left[leftEnd++] = leftY;
    }
    if (hasTurned || (x + offsetX - rightX) ** 2 + (y + offsetY - rightY) ** 2 > spacing) {
      rightX = x + offsetX;
      rightY = y + offsetY;
      right[rightEnd++] = rightX;
      right[rightEnd++] = rightY;
    }
    previousX = backX;
    previousY = backY;
  }

  // Only without any side points is the stroke a dot: rings and short dashes of a wide pen have just one per side.
  if (leftEnd === 0) {
    const away = Math.hypot(firstX - lastX, firstY - lastY) || 1;
    const towardsX = (-(firstY - lastY) / away) * radius;
    const towardsY = ((firstX - lastX) / away) * radius;
    leftEnd = addArc(left, 0, firstX, firstY, towardsX, towardsY, dot);
    return left.slice(0, leftEnd);
  }

  let endX = lastX - (leftX + rightX) / 2;
  let endY = lastY - (leftY + rightY) / 2;
  const away = Math.hypot(endX, endY);
  // If the finger is exactly between the last side points, the path's own direction is used.
  endX = away ? endX / away : -points[last + 2]!;
  endY = away ? endY / away : -points[last + 3]!;

  const outline = left;
  let end = addArc(outline, leftEnd, lastX, lastY, endY * radius, -endX * radius, endCap);
  for (let i = rightEnd - 2; i >= 0; i -= 2) {
    outline[end++] = right[i]!;
    outline[end++] = right[i + 1]!;
  }
  end = addArc(outline, end, firstX, firstY, right[0]! - firstX, right[1]! - firstY, startCap);
  return outline.slice(0, end);
}

/**
 * Returns the outline of a stroke, or of its part between `start` and the point `upTo`, and where the next part
 * starts. Smoothed at the original scale, so that boards of every size show the same line.
 */
export function outlineOf(
  stroke: Stroke,
  start: LineStart = { index: 0 },
  upTo = stroke.points.length - 1,
): { outline: number[]; end: LineStart } {
  const { points, width, penSize } = stroke;
  const { streamline } = strokeOptionsForWidth(penSize);
  const scale = scaleOf(stroke);
  const goesOn = upTo < points.length - 1;
  const finger = fingerPath(points, scale, start.index, upTo);
  const path = strokePoints(finger, width, streamline, start.path, goesOn);
  const [x, y] = path.points.subarray(-4) as unknown as [number, number];
  const end = { index: upTo, path: { x, y, length: path.begun } };
  return { outline: strokeOutline(path, width, scale, goesOn), end };
}
