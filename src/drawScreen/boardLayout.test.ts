import { expect, test } from 'vitest';
import { type AvailableSpace, boardLayout } from './boardLayout';

const phone: AvailableSpace = {
  width: 390,
  height: 733,
  unit: 1,
  isTablet: false,
  hasSuggestedColors: false,
};

test.each<[string, Partial<AvailableSpace>, width: number, button: boolean]>([
  ['a phone', {}, 390, true],
  ['a phone with exactly a row left', { height: 390 / 0.963 + 165 }, 390, true],
  ['a phone with less', { height: 390 / 0.963 + 164 }, 390, false],
  ['a low phone', { height: 500 }, 385 * 0.963, false],
  ['a low phone with suggestions', { height: 500, hasSuggestedColors: true }, 374 * 0.963, false],
  ['a tablet', { width: 633, isTablet: true }, 603 * 0.963, false],
])('%s shows the whole board above all tools', (_, room, boardWidth, roomForButton) => {
  const given = { ...phone, ...room };
  const layout = boardLayout(given);
  expect(layout.boardWidth).toBeCloseTo(boardWidth);
  expect(layout.roomForButton).toBe(roomForButton);
  expect(layout.boardHeight + layout.toolsHeight).toBeLessThanOrEqual(given.height);
});
