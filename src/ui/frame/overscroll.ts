/** Where an outer page scrolls to when its inner list is pulled past an end by `overscroll` pixels. */
export function handOff(offset: number, end: number, overscroll: number): number {
  return Math.min(Math.max(offset + overscroll, 0), end);
}
