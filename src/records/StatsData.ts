import type { StoredMap } from '../backend/Documents';
import { type Fields, optional, readInteger } from './fields';

const counters = [
  'drawings',
  'guessing',
  'games',
  'drawingsGuessed',
  'drawingsFailed',
  'drawingsReceived',
  'guessSuccess',
] as const;

/** What a player has done so far. The backend counts; the game only reads. */
export type StatsData = { readonly [Counter in (typeof counters)[number]]: number };

const perCounter = (read: (counter: (typeof counters)[number]) => number) =>
  Object.fromEntries(counters.map((counter) => [counter, read(counter)])) as StatsData;

export const noStats: StatsData = perCounter(() => 0);

export function readStatsData(fields: Fields): StatsData {
  return perCounter((counter) => optional(fields, counter, readInteger, 0));
}

export function statsDataToJson(stats: StatsData): StoredMap {
  return perCounter((counter) => stats[counter]);
}
