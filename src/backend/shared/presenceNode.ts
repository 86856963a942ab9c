import type { StoredMap } from '../Documents';
import { isStoredMap } from './values';

/**
 * A player may be there on several lines at once: a phone that changes networks opens its new line before the old one
 * is known to be dead. In a hosted project each line has an entry below the player's node, and takes it away.
 */
export const connectionEntry = (line: string) => `lines/${line}`;

export function presenceIn(node: unknown): StoredMap | undefined {
  if (!isStoredMap(node)) return undefined;
  const { lines, ...presence } = node;
  return lines ? { ...presence, status: 'online' } : presence;
}
