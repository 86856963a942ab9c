import type { HomeRow } from './rows/HomeRow';

export type HomeLists = Readonly<Record<HomeRow['list'], readonly HomeRow[]>>;

const ranks = [undefined, 'film', 'news'] as const;
const rankOf = ({ rank }: HomeRow): number => ranks.indexOf(rank);

/** Sorts the rows into the player's turns, the others' turns and the archive. */
export function homeLists(rows: readonly HomeRow[]): HomeLists {
  const sorted = rows.toSorted(
    (one, other) => rankOf(other) - rankOf(one) || (other.time ?? 0) - (one.time ?? 0),
  );
  const inList = (name: HomeRow['list']) => sorted.filter(({ list }) => list === name);
  return { yours: inList('yours'), theirs: inList('theirs'), archived: inList('archived') };
}

/** Returns how many rows wait for the player. */
export const waitingIn = (rows: readonly HomeRow[]): number =>
  rows.filter(({ isWaiting }) => isWaiting).length;
