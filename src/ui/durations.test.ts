import { expect, test } from 'vitest';
import { formatCountdown, formatDurationShort } from './durations';

const hour = 3_600_000;

test.each([
  [24 * hour, '24:00:00'],
  [25 * hour - 1000, '24:59:59'],
  [25 * hour, '1d 01h'],
  [49 * hour, '2d 01h'],
  [-5000, '00:00:00'],
])('%i ms left: %s', (left, text) => {
  expect(formatCountdown(left)).toBe(text);
});

test.each([
  [59_000, '59 seconds'],
  [60_000, '1 min'],
  [1.5 * hour, '1 hr'],
  [47 * hour, '1 day'],
  [0, '0 seconds'],
])('%i ms are %s', (length, text) => {
  expect(formatDurationShort(length)).toBe(text);
});
