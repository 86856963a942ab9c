import { defer, finalize, Observable, ReplaySubject, share, takeUntil, timer } from 'rxjs';
import type { Query } from '../backend/Documents';
import type { TypedCollection } from '../backend/TypedCollection';

/** Emits a document's record and all its changes; undefined while there is none. */
export function liveDocument<Value, Stored>(
  collection: TypedCollection<Value, Stored>,
  id: string,
): Observable<Value | undefined> {
  return new Observable((listener) =>
    collection.watch(
      id,
      (record) => listener.next(record),
      (error) => listener.error(error),
    ),
  );
}

export function liveQuery<Value, Stored>(
  collection: TypedCollection<Value, Stored>,
  query: Omit<Query<NoInfer<Stored>>, 'collection'>,
): Observable<Value[]> {
  return new Observable((listener) =>
    collection.watchQuery(
      query,
      (records) => listener.next(records),
      (error) => listener.error(error),
    ),
  );
}

/**
 * Shares one live source per key between all subscribers. It closes a little after the last subscriber has left, so
 * that scrolling and changing pages don't reopen it each time.
 */
export class SharedStreams<Value> {
  private readonly streams = new Map<string, Observable<Value>>();
  private readonly closed = new ReplaySubject<void>(1);

  constructor(
    private readonly open: (key: string) => Observable<Value>,
    private readonly linger = 1500,
  ) {}

  get size(): number {
    return this.streams.size;
  }

  of(key: string): Observable<Value> {
    const known = this.streams.get(key);
    if (known) return known;
    const stream: Observable<Value> = defer(() => {
      this.streams.set(key, stream);
      return this.open(key);
    }).pipe(
      takeUntil(this.closed),
      finalize(() => this.streams.delete(key)),
      share({
        connector: () => new ReplaySubject<Value>(1),
        resetOnRefCountZero: () => timer(this.linger),
        // A completed source isn't restarted; the next call of `of` opens a new one.
        resetOnComplete: false,
      }),
    );
    this.streams.set(key, stream);
    return stream;
  }

  close(): void {
    this.closed.next();
    this.streams.clear();
  }
}
