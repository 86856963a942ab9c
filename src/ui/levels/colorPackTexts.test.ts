import { expect, test } from 'vitest';
import { colorPackTexts } from './colorPackTexts';

test.each([
  [1, 1, false, 'Sunset', '1 Drawing'],
  [2, 3, false, 'Sunset', '3 Drawings'],
  [4, 3, false, 'Color Pack', 'Sunset - 3 Drawings'],
  [4, 3, true, 'Sunset', '3 Drawings'],
])('a pack of %i colors for %i drawings, labelled: %s', (count, drawings, isLabelled, title, subtitle) => {
  const pack = { packName: 'Sunset', drawings, colors: Array.from({ length: count }, (_, color) => color) };
  expect(colorPackTexts(pack, isLabelled)).toEqual({ title, subtitle });
});
