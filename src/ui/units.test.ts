import { expect, test } from 'vitest';
import { isTabletLayout, scaleFactor, scaleToScreen, stageIn } from './units';

test.each([
  ['narrow phone: the width decides', 360, 800, 360 / 390],
  ['tablet: the height decides', 768, 1024, 1024 / 844],
  ['the design itself', 390, 844, 1],
  ['landscape window', 1280, 844, 1],
])('%s', (_, width, height, factor) => {
  expect(scaleFactor(stageIn({ width, height }))).toBeCloseTo(factor);
});

test('without a window, the design size is used', () => {
  expect(scaleToScreen(10)).toBe(10);
});

test('the tablet layout starts at a width of 600, but not in landscape windows', () => {
  expect(isTabletLayout(stageIn({ width: 600, height: 960 }))).toBe(true);
  expect(isTabletLayout(stageIn({ width: 599, height: 960 }))).toBe(false);
  expect(isTabletLayout(stageIn({ width: 1440, height: 900 }))).toBe(false);
});
