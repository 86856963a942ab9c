import { expect, it } from 'vitest';
import { firstBox, fitToRatio, movedBox, scaledBox } from './frameBox';

const canvas = { width: 390, height: 405 };
const box = { x: 95, y: 100, width: 200, height: 200 };

it('keeps the picture’s proportions, however long it is', () => {
  expect(fitToRatio({ width: 200, height: 200 }, 2)).toEqual({ width: 200, height: 100 });
  expect(fitToRatio({ width: 200, height: 200 }, 0.5)).toEqual({ width: 100, height: 200 });
  for (const ratio of [0.01, 0.963, 1, 30]) {
    const first = firstBox(canvas, ratio);
    expect(first.width / first.height).toBeCloseTo(ratio);
    expect(first.x + first.width / 2).toBeCloseTo(195);
    expect(Math.max(first.width, first.height)).toBeLessThanOrEqual(312);
  }
});

it('keeps its middle on the canvas', () => {
  expect(movedBox(box, -1000, 1000, canvas)).toEqual({ ...box, x: -100, y: 305 });
  expect(movedBox(box, 10, -5, canvas)).toEqual({ ...box, x: 105, y: 95 });
});

it.each([
  ['grows around its middle', 1.5, { x: 45, y: 50, width: 300, height: 300 }],
  ['shrinks as far as a finger can hold', 0.25, { x: 170, y: 175, width: 50, height: 50 }],
  ['gets no smaller than that', 0.24, box],
  ['does not outgrow the canvas', 2, box],
  ['ignores two fingers in one place', Number.NaN, box],
])('%s', (_, scale, expected) => {
  expect(scaledBox(box, scale, canvas)).toEqual(expected);
});
