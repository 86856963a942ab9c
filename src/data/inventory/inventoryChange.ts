import { type FieldChange, increment } from '../../backend/Documents';
import {
  changedColors,
  colorChangeKey,
  colorChangesField,
  type OwnedColor,
  type PlayerInventory,
  type PowerupCounts,
} from '../../records/PlayerInventory';

/** What is added to an inventory; negative counts take away. */
export interface InventoryChange {
  readonly coins?: number;
  readonly powerups?: PowerupCounts;
  readonly colors?: readonly OwnedColor[];
}

export const noPowerups: PowerupCounts = { hint: 0, bomb: 0, bullseye: 0 };

export function changedInventory(inventory: PlayerInventory, change: InventoryChange): PlayerInventory {
  const { coins = 0, powerups = noPowerups, colors = [] } = change;
  const owned = inventory.powerups;
  return {
    coins: inventory.coins + coins,
    colors: changedColors(inventory.colors, colors),
    powerups: {
      hint: owned.hint + powerups.hint,
      bomb: owned.bomb + powerups.bomb,
      bullseye: owned.bullseye + powerups.bullseye,
    },
  };
}

/** The change as the document takes it: in differences, so that the changes of two phones add up. */
export function inventoryFieldChanges(change: InventoryChange): FieldChange[] {
  const { coins = 0, powerups = noPowerups, colors = [] } = change;
  const colorCounts = new Map<number, number>();
  for (const { color, count } of colors) colorCounts.set(color, (colorCounts.get(color) ?? 0) + count);
  const counts: [path: string[], count: number][] = [
    [['currency', 'coins'], coins],
    [['powerup', 'hint'], powerups.hint],
    [['powerup', 'bullseye'], powerups.bullseye],
    [['powerup', 'bomb'], powerups.bomb],
    ...[...colorCounts].map(([color, count]): [string[], number] => [
      [colorChangesField, colorChangeKey(color)],
      count,
    ]),
  ];
  return counts.filter(([, count]) => count !== 0).map(([path, count]) => [path, increment(count)]);
}
