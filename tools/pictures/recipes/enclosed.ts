import type { BoardPoint } from '../../../src/records/DrawingCommand.ts';
import { distance, type Line } from '../../drawings/linePicture.ts';

/** Cells of the raster in a picture unit. Pictures are 24 units wide. */
const fine = 5;
const margin = 2;
const side = (24 + 2 * margin) * fine;
/** Gaps between lines up to twice this wide, in picture units, don't let the paint out. */
const reach = 0.7;
/** Paint may end anywhere under the outline. */
const slack = 0.25;

/** Returns the edges of everything that the lines enclose, as closed lines of few corners. */
export function enclosed(drawn: readonly Line[]): Line[] {
  const lines = [...drawn, ...drawn.flatMap(missingPiece)];
  const walls = rasterOf(lines, slack);
  const outside = spread(new Uint8Array(side * side).fill(1, 0, 1), rasterOf(lines, reach));
  // What the widened lines kept out comes back as far as the lines themselves.
  const open = spread(outside, walls, Math.ceil(reach * fine) + 1);
  const inside = open.map((isOpen, cell) => (isOpen || walls[cell] ? 0 : 1));
  return edgesOf(spread(inside, open, Math.ceil(slack * fine)))
    .map((edge) => simplified(edge, 0.3))
    .filter((edge) => edge.length > 3);
}

/** Closes a long line that nearly meets itself, such as the face of a crying smiley behind its tear. */
function missingPiece(line: Line): Line[] {
  const [first, last] = [line[0]!, line.at(-1)!];
  const gap = distance(first, last);
  const length = line.slice(1).reduce((sum, point, index) => sum + distance(point, line[index]!), 0);
  if (length < 15 || gap > 0.3 * length) return [];
  const steps = Math.ceil(gap * fine);
  const at = (step: number) => ({
    x: first.x + ((last.x - first.x) * step) / steps,
    y: first.y + ((last.y - first.y) * step) / steps,
  });
  return [Array.from({ length: steps }, (_, step) => at(step))];
}

function rasterOf(lines: readonly Line[], radius: number): Uint8Array {
  const raster = new Uint8Array(side * side);
  const r = radius * fine;
  for (const { x, y } of lines.flat()) {
    const [cx, cy] = [(x + margin) * fine, (y + margin) * fine];
    for (let row = Math.max(0, Math.ceil(cy - r)); row <= Math.min(side - 1, cy + r); row++) {
      const half = Math.sqrt(r * r - (row - cy) ** 2);
      const from = Math.max(0, Math.ceil(cx - half));
      const to = Math.min(side - 1, Math.floor(cx + half));
      if (from <= to) raster.fill(1, row * side + from, row * side + to + 1);
    }
  }
  return raster;
}

const ways = [-1, 1, -side, side];

/** Returns the cells that can be reached from the given ones in so many steps without crossing a wall. */
function spread(from: Uint8Array, walls: Uint8Array, steps = side * side): Uint8Array {
  const reached = from.slice();
  const queue = new Int32Array(side * side);
  let end = 0;
  for (let cell = 0; cell < from.length; cell++) if (from[cell]) queue[end++] = cell;
  for (let at = 0, step = 0; step < steps && at < end; step++) {
    for (const stepEnd = end; at < stepEnd; at++) {
      for (let way = 0; way < 4; way++) {
        const near = queue[at]! + ways[way]!;
        if (near < 0 || near >= from.length || reached[near] || walls[near]) continue;
        reached[near] = 1;
        queue[end++] = near;
      }
    }
  }
  return reached;
}

/** Follows the border between painted and other cells, with the paint always on the right. */
function edgesOf(painted: Uint8Array): Line[] {
  const next = new Map<number, number[]>();
  const join = (from: number, to: number) => next.set(from, [...(next.get(from) ?? []), to]);
  for (const cell of painted.keys()) {
    if (!painted[cell]) continue;
    if (!painted[cell - side]) join(cell, cell + 1);
    if (!painted[cell + 1]) join(cell + 1, cell + 1 + side);
    if (!painted[cell + side]) join(cell + 1 + side, cell + side);
    if (!painted[cell - 1]) join(cell + side, cell);
  }
  const edges: Line[] = [];
  const pointOf = (corner: number): BoardPoint => ({
    x: (corner % side) / fine - margin,
    y: Math.floor(corner / side) / fine - margin,
  });
  for (const start of next.keys()) {
    const edge: BoardPoint[] = [];
    for (let at = next.get(start)?.pop(); at !== undefined; at = next.get(at)?.pop()) edge.push(pointOf(at));
    if (edge.length > 0) edges.push(edge);
  }
  return edges;
}

/** Leaves out points that lie within the tolerance of the line between their neighbours. */
function simplified(line: Line, tolerance: number): Line {
  const [first, last] = [line[0]!, line.at(-1)!];
  const width = distance(first, last);
  const away = ({ x, y }: BoardPoint) =>
    width === 0
      ? distance(first, { x, y })
      : Math.abs((last.x - first.x) * (first.y - y) - (first.x - x) * (last.y - first.y)) / width;
  let farthest = 0;
  for (const index of line.keys()) if (away(line[index]!) > away(line[farthest]!)) farthest = index;
  if (farthest === 0 || away(line[farthest]!) <= tolerance) return [first, last];
  return [
    ...simplified(line.slice(0, farthest + 1), tolerance).slice(0, -1),
    ...simplified(line.slice(farthest), tolerance),
  ];
}
