import { increment } from '../../backend/Documents';
import { type FieldChanges, fieldChanges } from '../../backend/FieldChanges';
import { boostNames } from '../../records/boosts';
import type { StoredOf } from '../../records/collections';
import {
  changedColors,
  colorChangeKey,
  type OwnedColor,
  type PlayerInventory,
} from '../../records/PlayerInventory';
import { addPowerups, noPowerups, type PowerupCounts } from '../../records/PowerupCounts';

/** What is added to an inventory; negative counts take away. */
export interface InventoryChange {
  readonly coins?: number;
  readonly powerups?: PowerupCounts;
  readonly colors?: readonly OwnedColor[];
}

export function changedInventory(inventory: PlayerInventory, change: InventoryChange): PlayerInventory {
  const { coins = 0, powerups = noPowerups, colors = [] } = change;
  return {
    coins: inventory.coins + coins,
    colors: changedColors(inventory.colors, colors),
    powerups: addPowerups(inventory.powerups, powerups),
  };
}

const incrementOf = (count: number) => (count === 0 ? undefined : increment(count));

/**
 * The change as the document takes it: in differences, so that the changes of two phones add up. Undefined when
 * nothing changes.
 */
export function inventoryFieldChanges(
  change: InventoryChange,
): FieldChanges<StoredOf<'inventory'>> | undefined {
  const { coins = 0, powerups = noPowerups, colors = [] } = change;
  const colorCounts = new Map<number, number>();
  for (const { color, count } of colors) colorCounts.set(color, (colorCounts.get(color) ?? 0) + count);
  const changes = {
    currency: { coins: incrementOf(coins) },
    powerup: Object.fromEntries(boostNames.map((boost) => [boost, incrementOf(powerups[boost])])),
    colorChanges: Object.fromEntries(
      [...colorCounts].map(([color, count]) => [colorChangeKey(color), incrementOf(count)]),
    ),
  };
  return fieldChanges(changes).length > 0 ? changes : undefined;
}
