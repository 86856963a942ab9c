import { combineLatest, map, type Observable, startWith } from 'rxjs';
import { followSource } from '../followSource';
import { groupRows, invitationRows } from './groupRows';
import type { HomeRow, RowSource } from './HomeRow';
import { matchRows } from './matchRows';

/** To list something else at home, write a `RowSource` and add it here. */
const rowSources: readonly RowSource[] = [groupRows, invitationRows, matchRows];

const sourceTimeout = 8000;

export interface FollowedRows {
  readonly rows: readonly HomeRow[];
  /** False while rows are still loading. Until then an empty list doesn't say that it is empty. */
  readonly isComplete: boolean;
}

/** Emits the rows of all sources, as far as loaded. */
export const followRows = (): Observable<FollowedRows> =>
  combineLatest(
    rowSources.map((source) => followSource(source, [], sourceTimeout).pipe(startWith(undefined))),
  ).pipe(
    map((found) => ({
      rows: found.flatMap((rows) => rows ?? []),
      isComplete: found.every((rows) => rows !== undefined),
    })),
  );
