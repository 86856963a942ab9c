import { userInventoryColorUnits } from './enumerations';
import { addPowerups, noPowerups, type PowerupCounts, powerupCounts, powerupsShape } from './PowerupCounts';
import {
  integer,
  listOf,
  mapOf,
  maxLength,
  nested,
  oneOf,
  optional,
  type RecordOf,
  shape,
  withDefault,
} from './shape';

/** Number of drawings of a colour that never runs out. */
export const unlimitedCount = -65535;

const unit = oneOf(userInventoryColorUnits);

export const ownedColorShape = shape({
  /** 32-bit ARGB. */
  color: integer,
  /** Number of drawings left with this colour, or `unlimitedCount`. */
  count: integer,
  /** Stored, but not in the record, since there is only one unit. */
  unit: {
    ...optional(unit),
    read(fields, key) {
      unit.read(fields, key);
      return undefined;
    },
    write: () => 'drawing',
  },
});
export type OwnedColor = Omit<RecordOf<typeof ownedColorShape>, 'unit'>;

export interface PlayerInventory {
  readonly coins: number;
  /** In the order in which they were acquired. Each colour is listed once. */
  readonly colors: readonly OwnedColor[];
  readonly powerups: PowerupCounts;
}

/** Used until the inventory is loaded. */
export const emptyPlayerInventory: PlayerInventory = {
  coins: -1,
  colors: [],
  powerups: powerupCounts(() => -1),
};

/**
 * Returns the colours after some were added or used. Unlimited colours stay unlimited. Using a colour that the player
 * doesn't own has no effect.
 */
function changedColors(owned: readonly OwnedColor[], changes: Iterable<OwnedColor>): readonly OwnedColor[] {
  const counts = new Map(owned.map(({ color, count }) => [color, count]));
  for (const { color, count } of changes) {
    const left = counts.get(color);
    if (left === undefined ? count < 0 && count !== unlimitedCount : left === unlimitedCount) continue;
    counts.set(color, count === unlimitedCount ? count : Math.max(0, (left ?? 0) + count));
  }
  return [...counts].map(([color, count]) => ({ color, count }));
}

/** Amounts to add to an inventory. Negative ones are taken away. */
export interface InventoryChange {
  readonly coins?: number;
  readonly powerups?: PowerupCounts;
  readonly colors?: readonly OwnedColor[];
}

export const addedChanges = (one: InventoryChange, other: InventoryChange): InventoryChange => ({
  coins: (one.coins ?? 0) + (other.coins ?? 0),
  powerups: addPowerups(one.powerups ?? noPowerups, other.powerups ?? noPowerups),
  colors: [...(one.colors ?? []), ...(other.colors ?? [])],
});

export function changedInventory(inventory: PlayerInventory, change: InventoryChange): PlayerInventory {
  const { coins = 0, powerups = noPowerups, colors = [] } = change;
  return {
    coins: inventory.coins + coins,
    colors: changedColors(inventory.colors, colors),
    powerups: addPowerups(inventory.powerups, powerups),
  };
}

/**
 * Two phones can't both increment counts within a list, so changes of colours are written to the counters in
 * `colorChanges`. The backend adds them to the list as soon as they arrive.
 */
export const inventoryShape = shape({
  currency: nested(shape({ coins: integer })),
  powerup: nested(powerupsShape),
  colors: withDefault(maxLength(1000, listOf(ownedColorShape)), []),
  colorChanges: optional(maxLength(1000, mapOf(integer, /^#[0-9a-f]{8}$/))),
});

export const colorChangeKey = (color: number): string => `#${color.toString(16).padStart(8, '0')}`;

export function readPlayerInventory(data: unknown): PlayerInventory {
  const { currency, powerup, colors, colorChanges = {} } = inventoryShape.read(data);
  const changes = Object.entries(colorChanges).map(([key, count]) => ({
    color: Number.parseInt(key.slice(1), 16),
    count,
  }));
  return { coins: currency.coins, colors: changedColors(colors, changes), powerups: powerup };
}

export const playerInventoryToJson = ({ coins, colors, powerups }: PlayerInventory) =>
  inventoryShape.write({ currency: { coins }, powerup: powerups, colors });
