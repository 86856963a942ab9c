/** One colour of the player's palette, with what it is to the word being drawn. */
export interface PaletteEntry {
  /** 32-bit ARGB. */
  readonly color: number;
  /** Place among the player's own colours; -1 when not owned. */
  readonly ownedIndex: number;
  /** Place among the colours that suit the word; -1 when it isn't one. */
  readonly recommendedIndex: number;
  readonly recommended: boolean;
  readonly owned: boolean;
  readonly drawingsLeft: number;
}

/** The colours on offer, in their order: recommended ones first when they are offered at all. */
export function offeredColors(entries: Iterable<PaletteEntry>, recommendedFirst: boolean): PaletteEntry[] {
  const leads = (entry: PaletteEntry) => recommendedFirst && entry.recommended;
  return [...entries]
    .filter((entry) => entry.owned || leads(entry))
    .sort((a, b) => {
      if (leads(a) && leads(b)) return a.recommendedIndex - b.recommendedIndex;
      return Number(leads(b)) - Number(leads(a)) || a.ownedIndex - b.ownedIndex;
    });
}
