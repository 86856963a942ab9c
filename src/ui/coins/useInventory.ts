import { useMemo } from 'react';
import type { PlayerInventory } from '../../records/PlayerInventory';
import { InventoryService } from '../../registry/contracts/InventoryService';
import { service } from '../../registry/services';
import { useStream } from '../../state/useBloc';

/** Returns what the player owns, kept up to date; `emptyPlayerInventory` until it is loaded. */
export function useInventory(): PlayerInventory {
  const inventory = useMemo(() => service(InventoryService), []);
  return useStream(inventory.states, inventory.inventory);
}
