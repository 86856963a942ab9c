import { expect, test } from 'vitest';
import { StrayTaps } from './StrayTaps';

test('a double tap never reaches a page or popup that has opened in between', () => {
  const taps = new StrayTaps();
  const tap = (time: number, place: string, x = 100) => taps.isStray({ time, x, y: 100, place });
  expect(tap(0, 'home')).toBe(false);
  expect(tap(300, 'sheet', 105)).toBe(true);
  expect(tap(600, 'sheet')).toBe(true);
  expect(tap(1200, 'sheet')).toBe(false);
  expect(tap(1300, 'sheet')).toBe(false);
  expect(tap(1400, 'popup', 200)).toBe(false);
});
