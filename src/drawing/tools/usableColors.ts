import { type OwnedColor, unlimitedCount } from '../../records/PlayerInventory';

/** Returns the owned colours that aren't used up, in the order in which they are owned. */
export function usableColors(owned: Iterable<OwnedColor>): OwnedColor[] {
  return [...owned].filter(({ count }) => count >= 1 || count === unlimitedCount);
}

/** For boards that don't use the player's own colours. */
export const defaultColors: readonly OwnedColor[] = [
  0xff000000, 0xffff4b55, 0xffff9803, 0xffffc400, 0xff3fb55b, 0xff34aaff, 0xff3d46a8, 0xffa06bff, 0xffff5fa8,
  0xff8a5a36,
].map((color) => ({ color, count: unlimitedCount }));
