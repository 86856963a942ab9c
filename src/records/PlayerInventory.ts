import type { StoredMap } from '../backend/Documents';
import { userInventoryColorUnits } from './enumerations';
import { asFields, type Fields, optional, readInteger, readList, readMap } from './fields';
import { type PowerupCounts, powerupCounts, readPowerupCounts } from './PowerupCounts';
import { decodeStoredEnum } from './storedEnum';

/** The count of a colour that never runs out. */
export const unlimitedCount = -65535;

export interface OwnedColor {
  /** 32-bit ARGB. */
  readonly color: number;
  /** Drawings left with it, or `unlimitedCount`. */
  readonly count: number;
}

export interface PlayerInventory {
  readonly coins: number;
  /** In the order in which they were acquired; each colour once. */
  readonly colors: readonly OwnedColor[];
  readonly powerups: PowerupCounts;
}

/** Stands for an inventory that is not loaded yet. */
export const emptyPlayerInventory: PlayerInventory = {
  coins: -1,
  colors: [],
  powerups: powerupCounts(() => -1),
};

/**
 * The colours after some were granted or drawn with. An unlimited colour stays so; drawing with a colour that
 * isn't owned changes nothing.
 */
export function changedColors(
  owned: readonly OwnedColor[],
  changes: Iterable<OwnedColor>,
): readonly OwnedColor[] {
  const counts = new Map(owned.map(({ color, count }) => [color, count]));
  for (const { color, count } of changes) {
    const left = counts.get(color);
    if (left === undefined ? count < 0 && count !== unlimitedCount : left === unlimitedCount) continue;
    counts.set(color, count === unlimitedCount ? count : Math.max(0, (left ?? 0) + count));
  }
  return [...counts].map(([color, count]) => ({ color, count }));
}

/**
 * Colours are a list in the document, and a list can't be counted up by two phones at once. Their changes are
 * therefore sent to counters beside it, which the backend adds to the list as soon as they arrive.
 */
export const colorChangesField = 'colorChanges';

export const colorChangeKey = (color: number): string => `#${color.toString(16).padStart(8, '0')}`;

function readColorChanges(fields: Fields, key: string): OwnedColor[] {
  const changes = readMap(fields, key);
  return Object.keys(changes).map((name) => ({
    color: Number.parseInt(name.slice(1), 16),
    count: readInteger(changes, name),
  }));
}

export function readOwnedColor(value: unknown): OwnedColor {
  const fields = asFields(value, 'color');
  decodeStoredEnum(userInventoryColorUnits, fields.unit);
  return { color: readInteger(fields, 'color'), count: readInteger(fields, 'count') };
}

export function readPlayerInventory(fields: Fields): PlayerInventory {
  const colors = optional(fields, 'colors', readList, []).map(readOwnedColor);
  return {
    coins: readInteger(readMap(fields, 'currency'), 'coins'),
    colors: changedColors(colors, optional(fields, colorChangesField, readColorChanges, [])),
    powerups: readPowerupCounts(readMap(fields, 'powerup')),
  };
}

export function ownedColorsToJson(colors: readonly OwnedColor[]): StoredMap[] {
  return colors.map(({ color, count }) => ({ color, count, unit: 'drawing' }));
}

export function playerInventoryToJson({ coins, colors, powerups }: PlayerInventory): StoredMap {
  return { currency: { coins }, powerup: { ...powerups }, colors: ownedColorsToJson(colors) };
}
