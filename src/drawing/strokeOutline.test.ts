import { expect, it, vi } from 'vitest';
import type { BoardPoint } from '../records/DrawingCommand';
import { fingerPath } from './fingerPath';
import { InkLine } from './InkLine';
import { ReplayPen } from './ReplayPen';
import { scaleOf } from './Stroke';
import { outlineOf, strokeOptionsForWidth, strokeOutline, strokePoints } from './strokeOutline';

it('smooths thin pens more than wide ones', () => {
  const widths = [2.5, 5, 5.1, 10, 13.5, 20, 28, 30, 42];
  expect(widths.map((width) => strokeOptionsForWidth(width).streamline)).toEqual([
    0.9, 0.9, 0.85, 0.85, 0.75, 0.6, 0.3, 0.3, 0.2,
  ]);
});

it('smooths the path and drops the jitter at its start', () => {
  const path = strokePoints(Float64Array.of(0, 0, 2, 0, 4, 0, 4, 0, 12, 0, 16, 0, 20, 0), 5, 0.6);
  const xs = [...path.points].filter((_, i) => i % 4 === 0);
  expect(xs.map((x) => Number(x.toFixed(4)))).toEqual([0, 5.88, 10.8388, 20]);
});

const sides = (each: number) => 2 * each + 30 + 13;
it.each<[line: string, xs: number[], width: number, points: number]>([
  ['a dot', [5], 8, 13],
  ['a line too short to be one', [5, 5.5, 6.5], 8, 13],
  ['a line with round ends', [0, 10, 20, 30], 8, sides(3)],
  ['a finger that rests', [0, 10, 10, 20, 30, 30], 8, sides(3)],
  ['a corner at each turn back', [0, 10, 20, 10, 0], 8, sides(2 + 14 + 1)],
  ['a line without width', [0, 10, 20], 0, sides(2)],
  ['no pen', [0, 10, 20], -1, 0],
])('outlines %s', (_, xs, width, points) => {
  const path = strokePoints(Float64Array.from(xs.flatMap((x) => [x, 0])), width, 0);
  const outline = strokeOutline(path, width);
  expect(outline.length / 2).toBe(points);
  const radius = Math.max(width / 2, 0.01);
  for (let i = 1; i < outline.length; i += 2)
    expect(Math.abs(outline[i]!)).toBeLessThanOrEqual(radius + 1e-9);
});

it.each([0, -3, Number.NaN, Number.POSITIVE_INFINITY])('ends a line of the width %d', (width) => {
  vi.stubGlobal(
    'Path2D',
    class {
      moveTo() {}
      quadraticCurveTo() {}
    },
  );
  const points = Array.from({ length: 500 }, (_, x) => ({ x, y: 0 }));
  const line = new InkLine({ points, width, penSize: 5, color: 0, isEraser: false });
  expect([...line.pieces()].length).toBeLessThan(10);
  vi.unstubAllGlobals();
});

function sizeOf(width: number, points: readonly BoardPoint[]) {
  const { outline } = outlineOf({ points, width, penSize: width, color: 0, isEraser: false });
  const extent = (start: 0 | 1) => {
    const values = outline.filter((_, i) => i % 2 === start);
    return Math.max(...values) - Math.min(...values) - width;
  };
  return { width: extent(0), height: extent(1) };
}
const seen = (places: number, at: (share: number) => BoardPoint) =>
  Array.from({ length: places + 1 }, (_, i) => at(i / places));

it.each([2.5, 8, 20, 42])('a fast finger draws the same line as a slow one with a pen of %f', (width) => {
  for (const places of [150, 40, 16]) {
    const wave = seen(places, (t) => ({ x: 110 * t, y: 14 * Math.sin(4 * Math.PI * t) }));
    const { height } = sizeOf(width, wave);
    expect(height, `${places} places`).toBeGreaterThan(22);
    expect(height, `${places} places`).toBeLessThan(29);
  }
});

it.each([8, 20, 42])('a pen of %f draws short dashes and small rings, not dots', (width) => {
  const dash = seen(4, (t) => ({ x: 0.6 * width * t, y: 0 }));
  expect(sizeOf(width, dash).width).toBeCloseTo(0.6 * width, 0);
  const ring = seen(20, (t) => ({
    x: 0.6 * width * Math.cos(2 * Math.PI * t),
    y: 0.6 * width * Math.sin(2 * Math.PI * t),
  }));
  expect(sizeOf(width, ring).height).toBeGreaterThan(width);
});

it.each([13.5, 28, 42])('a pen of %f has round tips in quick zigzags', (width) => {
  const tip = seen(8, (t) => ({ x: 40 * t, y: 260 * Math.abs(t - 0.5) }));
  const { outline } = outlineOf({ points: tip, width, penSize: width, color: 0, isEraser: false });
  for (const side of [-1, 1]) {
    // The curve runs through the midpoints between the outline's points.
    const reach = outline.map((x, i) =>
      i % 2 || i + 3 >= outline.length
        ? 0
        : (side * ((x + outline[i + 2]!) / 2 - 20) - (outline[i + 1]! + outline[i + 3]!) / 2) * Math.SQRT1_2,
    );
    expect(Math.max(...reach)).toBeGreaterThan(0.9 * (width / 2));
  }
});

it('a pen without a size needs no more points on a larger board', () => {
  const pen = new ReplayPen({ width: 0.01, height: 0.01 }, { width: 512, height: 532 });
  pen.apply({ type: 'setPenSize', timeDelta: 0, size: 0 });
  pen.apply({ type: 'penDown', timeDelta: 0, position: { x: 0, y: 0 } });
  pen.apply({ type: 'movePen', timeDelta: 0, delta: { x: 300, y: 0 } });
  const stroke = pen.currentStroke;
  expect(fingerPath(stroke.points, scaleOf(stroke)).length).toBeLessThan(1000);
});
