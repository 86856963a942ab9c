import { increment } from '../../backend/Documents';
import { type FieldChanges, fieldChanges } from '../../backend/FieldChanges';
import { boostNames } from '../../records/boosts';
import type { StoredOf } from '../../records/collections';
import { colorChangeKey, type InventoryChange } from '../../records/PlayerInventory';
import { noPowerups } from '../../records/PowerupCounts';

const incrementOf = (count: number) => (count === 0 ? undefined : increment(count));

/** Returns the change as increments, so that changes from two phones add up. Undefined if nothing changes. */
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
