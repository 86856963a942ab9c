import { catchError, combineLatest, defer, EMPTY, map, type Observable, startWith } from 'rxjs';
import { groupRows } from './groupRows';
import type { HomeRow, RowSource } from './HomeRow';
import { matchRows } from './matchRows';

/** One entry for each thing that home lists beside the games of two. */
const rowSources: readonly RowSource[] = [groupRows, matchRows];

/** All their rows. Nothing waits for a source that has not answered yet; one that fails stays as it was. */
export const followRows = (): Observable<readonly HomeRow[]> =>
  combineLatest(
    rowSources.map((source) =>
      defer(source).pipe(
        startWith([]),
        catchError((error: unknown) => {
          console.error('Home cannot follow everything', error);
          return EMPTY;
        }),
      ),
    ),
  ).pipe(map((rows) => rows.flat()));
