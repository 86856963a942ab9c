import { usableColors } from '../../drawing/tools/usableColors';
import type { OwnedColor } from '../../records/PlayerInventory';
import { unlimitedCount } from '../../records/PlayerInventory';
import type { PaletteEntry } from '../../ui/colors/paletteEntries';

/**
 * Returns one entry for each colour: those that suit the word first, then the player's others. Colours that are used up
 * count as not owned.
 */
export function mergePaletteEntries(
  recommendedColors: readonly number[],
  ownedColors: readonly OwnedColor[],
): PaletteEntry[] {
  const entries = new Map<number, PaletteEntry>();
  for (const [recommendedIndex, color] of recommendedColors.entries()) {
    entries.set(color, {
      color,
      ownedIndex: -1,
      recommendedIndex,
      recommended: true,
      owned: false,
      drawingsLeft: 0,
    });
  }
  for (const [ownedIndex, { color, count }] of usableColors(ownedColors).entries()) {
    const { recommendedIndex = -1, recommended = false } = entries.get(color) ?? {};
    entries.set(color, {
      color,
      ownedIndex,
      recommendedIndex,
      recommended,
      owned: true,
      drawingsLeft: count,
    });
  }
  return [...entries.values()];
}

/**
 * Returns the two rows of the palette. Among the colours that suit the word, those that the player owns come first.
 */
export function paletteRows(recommendedColors: readonly number[], ownedColors: readonly OwnedColor[]) {
  const entries = mergePaletteEntries(recommendedColors, ownedColors);
  return {
    recommended: entries.filter((entry) => entry.recommended).sort((a, b) => +b.owned - +a.owned),
    others: entries.filter((entry) => !entry.recommended),
  };
}

/**
 * Returns the colours that are sold as a set: those that suit the word, except colours that the player has without
 * limit.
 */
export function colorsToBuy(entries: readonly PaletteEntry[]): number[] {
  return entries
    .filter((entry) => entry.recommended && entry.drawingsLeft !== unlimitedCount)
    .map(({ color }) => color);
}
