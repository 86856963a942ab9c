import { defer, finalize, Observable, ReplaySubject, share, takeUntil, timer } from 'rxjs';
import type { Query } from '../backend/Documents';
import type { TypedCollection } from '../backend/TypedCollection';

/** A document's record and every change of it; undefined while there is none. */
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
 * One live source per key for all who look at it. It opens with the first look and closes a little after the
 * last one, so that scrolling and changing pages do not open it again and again.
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
        // What is over stays over; a new look makes a new stream.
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
