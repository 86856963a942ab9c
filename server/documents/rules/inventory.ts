import type { StoredOf } from '../../../src/records/collections';
import { documentPath } from '../../../src/records/documentPath';
import { readPlayerInventory } from '../../../src/records/PlayerInventory';
import { coversPowerups, noPowerups } from '../../../src/records/PowerupCounts';
import type { WriteRequest } from '../AccessRules';
import { belowOwn, ownOnly, type TopicRules } from './common';
import { readable } from './readable';

/** Refuses negative balances. Two phones may spend the same coins at once; then the second write is refused. */
function keepsInventoryWhole({ after }: WriteRequest<StoredOf<'inventory'>>): boolean {
  const inventory = after && readable(() => readPlayerInventory(after));
  if (!inventory) return false;
  const { coins, powerups } = inventory;
  return coins >= 0 && coversPowerups(powerups, noPowerups);
}

/** Returns how many coins the write takes from the player's inventory. */
export function coinsSpent({ playerId, getBefore, getAfter }: WriteRequest): number {
  const coinsIn = (get: WriteRequest['getBefore']) => {
    const inventory = get(documentPath('inventory', playerId));
    return inventory ? readPlayerInventory(inventory).coins : 0;
  };
  return coinsIn(getBefore) - coinsIn(getAfter);
}

export const inventoryRules = {
  inventory: {
    read: ownOnly.read,
    write: (request) => ownOnly.write(request) && keepsInventoryWhole(request),
  },
  'inventory/purchases': {
    read: belowOwn.read,
    write: (request) => belowOwn.write(request) && !request.before && request.after !== undefined,
  },
} satisfies TopicRules;
