import { readPlayerInventory } from '../../../src/records/PlayerInventory';
import { coversPowerups, noPowerups } from '../../../src/records/PowerupCounts';
import type { RuleTable, WriteRequest } from '../AccessRules';
import { ownOnly } from './players';
import { readable } from './readable';

/** Two phones may spend the same coins at once: the second one is refused. */
function keepsInventoryWhole({ after }: WriteRequest): boolean {
  const inventory = after && readable(() => readPlayerInventory(after));
  if (!inventory) return false;
  const { coins, powerups } = inventory;
  return coins >= 0 && coversPowerups(powerups, noPowerups);
}

export const inventoryRules: RuleTable = {
  inventory: {
    read: ownOnly.read,
    write: (request) => ownOnly.write(request) && keepsInventoryWhole(request),
  },
  'inventory/purchases': {
    read: ({ path, playerId }) => path[1] === playerId,
    write: ({ path, playerId, before, after }) => path[1] === playerId && !before && after !== undefined,
  },
};
