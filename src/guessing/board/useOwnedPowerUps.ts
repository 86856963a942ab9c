import { useMemo } from 'react';
import type { PowerupCounts } from '../../records/PlayerInventory';
import { InventoryService } from '../../registry/contracts/InventoryService';
import { service } from '../../registry/services';
import { useStream } from '../../state/useBloc';

/** The player's power-ups for a `BoostBar`; undefined until they are known. */
export function useOwnedPowerUps(): PowerupCounts | undefined {
  const inventory = useMemo(() => service(InventoryService), []);
  const { powerups } = useStream(inventory.states, inventory.inventory);
  return powerups.hint < 0 ? undefined : powerups;
}
