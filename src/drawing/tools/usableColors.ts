import { type OwnedColor, unlimitedCount } from '../../records/PlayerInventory';

/** Returns the owned colours that aren't used up, in the order in which they are owned. */
export function usableColors(owned: Iterable<OwnedColor>): OwnedColor[] {
  return [...owned].filter(({ count }) => count >= 1 || count === unlimitedCount);
}
