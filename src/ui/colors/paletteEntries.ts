/** A colour of the player's palette, and whether it suits the word being drawn. */
export interface PaletteEntry {
  /** 32-bit ARGB. */
  readonly color: number;
  /** Index among the player's own colours; -1 if not owned. */
  readonly ownedIndex: number;
  /** Index among the colours that suit the word; -1 if it isn't one. */
  readonly recommendedIndex: number;
  readonly recommended: boolean;
  readonly owned: boolean;
  readonly drawingsLeft: number;
}

/**
 * Returns the colours to offer, in order. With `recommendedFirst`, recommended ones come first; without it they are
 * left out unless owned.
 */
export function offeredColors(entries: Iterable<PaletteEntry>, recommendedFirst: boolean): PaletteEntry[] {
  const leads = (entry: PaletteEntry) => recommendedFirst && entry.recommended;
  return [...entries]
    .filter((entry) => entry.owned || leads(entry))
    .sort((a, b) => {
      if (leads(a) && leads(b)) return a.recommendedIndex - b.recommendedIndex;
      return Number(leads(b)) - Number(leads(a)) || a.ownedIndex - b.ownedIndex;
    });
}
