import { expect, test } from 'vitest';
import { StrayTaps } from './StrayTaps';

test('a double tap never reaches a page or popup that has opened in between', () => {
  const taps = new StrayTaps();
  const tap = (time: number, place: string, x = 100) =>
    taps.isStray({ time, x, y: 100, place, appearedAt: 0 });
  expect(tap(0, 'home')).toBe(false);
  expect(tap(300, 'sheet', 105)).toBe(true);
  expect(tap(600, 'sheet')).toBe(true);
  expect(tap(1200, 'sheet')).toBe(false);
  expect(tap(1300, 'sheet')).toBe(false);
  expect(tap(1400, 'popup', 200)).toBe(false);
});

test('a tap that a busy phone handles late never reaches what has appeared since the touch', () => {
  const taps = new StrayTaps();
  const tap = (time: number, appearedAt: number) =>
    taps.isStray({ time, x: time, y: 0, place: 'page', appearedAt });
  for (const time of [1000, 1100]) taps.noteTouch(time);
  expect(tap(1050, 0)).toBe(false);
  expect(tap(1150, 1200)).toBe(true);
  taps.noteTouch(1300);
  expect(tap(1350, 1200)).toBe(false);
  // By a screen reader.
  expect(tap(1400, 1360)).toBe(false);
});
