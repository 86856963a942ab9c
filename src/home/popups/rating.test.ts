import { expect, test } from 'vitest';
import { isRatingDue } from './rating';

test.each([
  [9, 0, 0, true],
  [10, 0, 0, false],
  // After "LOVE IT" before the 10th drawing.
  [24, 1, 9, false],
  [44, 1, 9, true],
  [174, 3, 119, false],
])('after %i drawings, loved %i times, last at %i: %s', (drawings, loved, lovedAt, isDue) => {
  expect(isRatingDue({ drawings, loved, lovedAt })).toBe(isDue);
});
