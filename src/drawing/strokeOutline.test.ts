import { expect, it } from 'vitest';
import { outlineOf } from './strokeOutline';

/** A wave of 14 up and 14 down, seen at so many places. */
function heightOfWave(width: number, places: number): number {
  const points = Array.from({ length: places + 1 }, (_, i) => ({
    x: (110 * i) / places,
    y: 14 * Math.sin((4 * Math.PI * i) / places),
  }));
  const outline = outlineOf({ points, width, penSize: width, color: 0, isEraser: false });
  const heights = outline.map(({ y }) => y);
  return Math.max(...heights) - Math.min(...heights) - width;
}

it.each([2.5, 8, 20, 42])('a fast finger draws the same as a slow one with a pen of %f', (width) => {
  for (const places of [150, 40, 16]) {
    const height = heightOfWave(width, places);
    expect(height, `${places} places`).toBeGreaterThan(22);
    expect(height, `${places} places`).toBeLessThan(29);
  }
});
