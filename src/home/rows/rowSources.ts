import { combineLatest, map, type Observable, startWith } from 'rxjs';
import { followSource } from '../followSource';
import { groupRows } from './groupRows';
import type { HomeRow, RowSource } from './HomeRow';
import { matchRows } from './matchRows';

/** One entry for each thing that home lists beside the games of two. */
const rowSources: readonly RowSource[] = [groupRows, matchRows];

const sourceTimeout = 8000;

export interface FollowedRows {
  readonly rows: readonly HomeRow[];
  /** False while more may come: an empty list isn't called empty before. */
  readonly isComplete: boolean;
}

/** The rows of all sources, as far as they have come. */
export const followRows = (): Observable<FollowedRows> =>
  combineLatest(
    rowSources.map((source) => followSource(source, [], sourceTimeout).pipe(startWith(undefined))),
  ).pipe(
    map((found) => ({
      rows: found.flatMap((rows) => rows ?? []),
      isComplete: found.every((rows) => rows !== undefined),
    })),
  );
