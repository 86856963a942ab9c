import { expect, test } from 'vitest';
import { formatCountdown } from './formatCountdown';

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
