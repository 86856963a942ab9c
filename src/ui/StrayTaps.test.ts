import { expect, test } from 'vitest';
import { StrayTaps } from './StrayTaps';

test('taps that follow quickly at one spot never reach what has come up there', () => {
  const taps = new StrayTaps();
  const tap = (time: number, place: string, x = 100) => taps.isStray({ time, x, y: 100, place });
  expect(tap(0, 'home')).toBe(false);
  expect(tap(300, 'sheet', 105)).toBe(true);
  expect(tap(600, 'sheet')).toBe(true);
  expect(tap(1200, 'sheet')).toBe(false);
  expect(tap(1300, 'sheet')).toBe(false);
  expect(tap(1400, 'popup', 200)).toBe(false);
});
