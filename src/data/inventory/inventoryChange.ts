import { type FieldChange, increment } from '../../backend/Documents';
import { boostNames } from '../../records/boosts';
import {
  changedColors,
  colorChangeKey,
  colorChangesField,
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

/** The change as the document takes it: in differences, so that the changes of two phones add up. */
export function inventoryFieldChanges(change: InventoryChange): FieldChange[] {
  const { coins = 0, powerups = noPowerups, colors = [] } = change;
  const colorCounts = new Map<number, number>();
  for (const { color, count } of colors) colorCounts.set(color, (colorCounts.get(color) ?? 0) + count);
  const counts: [path: string[], count: number][] = [
    [['currency', 'coins'], coins],
    ...boostNames.map((boost): [string[], number] => [['powerup', boost], powerups[boost]]),
    ...[...colorCounts].map(([color, count]): [string[], number] => [
      [colorChangesField, colorChangeKey(color)],
      count,
    ]),
  ];
  return counts.filter(([, count]) => count !== 0).map(([path, count]) => [path, increment(count)]);
}
