import type { StoredMap } from '../Documents';
import { isStoredMap } from './values';

/**
 * Key of a connection below the player's presence node in a hosted project. A player may have several at once: a
 * phone that changes networks opens a new one before the old one is known to be dead. Each removes only its own
 * entry.
 */
export const connectionEntry = (line: string) => `lines/${line}`;

export function presenceIn(node: unknown): StoredMap | undefined {
  if (!isStoredMap(node)) return undefined;
  const { lines, ...presence } = node;
  return lines ? { ...presence, status: 'online' } : presence;
}
