import { type Boost, boostNames } from './boosts';
import { type Fields, optional, readInteger } from './fields';

/** What a player owns of each boost, or a change of it. */
export type PowerupCounts = Readonly<Record<Boost, number>>;

export const powerupCounts = (count: (boost: Boost) => number): PowerupCounts =>
  Object.fromEntries(boostNames.map((boost) => [boost, count(boost)])) as PowerupCounts;

export const noPowerups = powerupCounts(() => 0);

export const addPowerups = (owned: PowerupCounts, change: PowerupCounts): PowerupCounts =>
  powerupCounts((boost) => owned[boost] + change[boost]);

export const coversPowerups = (owned: PowerupCounts, needed: PowerupCounts): boolean =>
  boostNames.every((boost) => owned[boost] >= needed[boost]);

/** Records that are older than a boost have none of it. */
export const readPowerupCounts = (fields: Fields): PowerupCounts =>
  powerupCounts((boost) => optional(fields, boost, readInteger, 0));
