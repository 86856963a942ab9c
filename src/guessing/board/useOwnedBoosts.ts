import { useMemo } from 'react';
import { distinctUntilChanged, map } from 'rxjs';
import { coversPowerups, type PowerupCounts } from '../../records/PowerupCounts';
import { InventoryService } from '../../registry/contracts/InventoryService';
import { service } from '../../registry/services';
import { useStream } from '../../state/useBloc';

/** Returns the player's boosts for a `BoostBar`, or undefined until they are known. */
export function useOwnedBoosts(): PowerupCounts | undefined {
  const powerups = useMemo(() => {
    const { states } = service(InventoryService);
    // A change of the coins must not render the board again.
    return states.pipe(
      map(({ powerups }) => powerups),
      distinctUntilChanged(haveSameCounts),
    );
  }, []);
  const owned = useStream(powerups, service(InventoryService).inventory.powerups);
  return owned.hint < 0 ? undefined : owned;
}

const haveSameCounts = (one: PowerupCounts, other: PowerupCounts) =>
  coversPowerups(one, other) && coversPowerups(other, one);
