import { catchError, defer, EMPTY, map, merge, type Observable, shareReplay, takeUntil, timer } from 'rxjs';

/**
 * Follows one of the things that home shows together. While it is slow, or when it fails before its first value,
 * `nothing` stands in, so that the others can show. After a later failure the last value stays.
 */
export function followSource<Value>(
  source: () => Observable<Value>,
  nothing: Value,
  timeout: number,
): Observable<Value> {
  const values = defer(source).pipe(
    catchError((error: unknown) => {
      console.error('A part of home cannot be followed', error);
      return EMPTY;
    }),
    shareReplay({ bufferSize: 1, refCount: true }),
  );
  const standIn = timer(timeout).pipe(
    map(() => nothing),
    takeUntil(values),
  );
  return merge(values, standIn);
}
