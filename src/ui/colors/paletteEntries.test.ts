import { expect, it } from 'vitest';
import { offeredColors } from './paletteEntries';

it('offers the colours of the word first, or only what the player owns', () => {
  const entry = (color: number, ownedIndex: number, recommendedIndex = -1) => ({
    color,
    ownedIndex,
    recommendedIndex,
    owned: ownedIndex >= 0,
    recommended: recommendedIndex >= 0,
    drawingsLeft: 1,
  });
  const entries = [entry(1, 2), entry(2, 0), entry(3, 1, 1), entry(4, -1, 0)];
  const colors = (first: boolean) => offeredColors(entries, first).map(({ color }) => color);
  expect(colors(true)).toEqual([4, 3, 2, 1]);
  expect(colors(false)).toEqual([2, 3, 1]);
});
