import { expect, it } from 'vitest';
import { unlimitedCount } from '../../records/PlayerInventory';
import { colorsToBuy, mergePaletteEntries } from './mergePaletteEntries';

it('shows each colour once and sells the recommended ones that can run out', () => {
  const [flame, red, silver, black] = [1, 2, 3, 4] as const;
  const entries = mergePaletteEntries(
    [flame, red, silver],
    [
      { color: black, count: unlimitedCount },
      { color: red, count: unlimitedCount },
      { color: silver, count: 2 },
      { color: flame, count: 0 },
    ],
  );
  expect(entries.map(({ color, owned, ownedIndex }) => [color, owned, ownedIndex])).toEqual([
    [flame, false, -1],
    [red, true, 1],
    [silver, true, 2],
    [black, true, 0],
  ]);
  expect(colorsToBuy(entries)).toEqual([flame, silver]);
});
