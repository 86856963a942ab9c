import { type Boost, boostNames } from './boosts';
import { integer, type RecordOf, shape, withDefault } from './shape';

const byBoost = <Value>(valueFor: (boost: Boost) => Value) =>
  Object.fromEntries(boostNames.map((boost) => [boost, valueFor(boost)])) as Readonly<Record<Boost, Value>>;

/** Number of each boost that a player owns, or a change of it. Boosts missing in older records count as 0. */
export const powerupsShape = shape(byBoost(() => withDefault(integer, 0)));
export type PowerupCounts = RecordOf<typeof powerupsShape>;

export const powerupCounts = (count: (boost: Boost) => number): PowerupCounts => byBoost(count);

export const noPowerups = powerupCounts(() => 0);

export const addPowerups = (owned: PowerupCounts, change: PowerupCounts): PowerupCounts =>
  powerupCounts((boost) => owned[boost] + change[boost]);

export const coversPowerups = (owned: PowerupCounts, needed: PowerupCounts): boolean =>
  boostNames.every((boost) => owned[boost] >= needed[boost]);
