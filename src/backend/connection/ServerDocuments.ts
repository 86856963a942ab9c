import type { Release } from '../../state/Disposer';
import { BackendError } from '../BackendError';
import { nowMillis } from '../clock';
import type {
  CollectionPath,
  DocumentPath,
  DocumentSnapshot,
  Documents,
  FieldChange,
  Query,
  StoredMap,
  Transaction,
  TransactionOptions,
  WriteBatch,
  WriteMap,
} from '../Documents';
import { fieldChanges } from '../FieldChanges';
import {
  collect,
  isSameResult,
  joined,
  readsFirst,
  reportRefused,
  resultOf,
  retryOnConflict,
  snapshot,
  unlessAborted,
} from '../shared/documents';
import { type Changes, type MembershipChange, randomId } from '../shared/protocol';
import { matches } from '../shared/queries';
import { fromText, sameValue } from '../shared/values';
import { applyWrite, type Write } from '../shared/writes';
import { Timestamp } from '../Timestamp';
import type { UnsentWrite } from './Outbox';
import type { RequestOptions, ServerConnection } from './ServerConnection';

type Settled = NonNullable<RequestOptions['settled']>;

/** A document's latest state from the server. */
interface Known {
  /** 0 for a missing document; undefined until the server has responded. */
  version?: number;
  data?: StoredMap;
  /** Number of watches that use it. */
  holders: number;
}

/** The writes of one request, shown on top of the server's state until their effects have arrived. */
interface OwnWrites {
  readonly answer: Promise<unknown>;
  /** By path. Documents that have arrived since the writes were stored are removed. */
  readonly documents: Map<string, Write[]>;
  isStored: boolean;
}

interface WatchParts {
  /** Path of the document, or of the query's collection. */
  readonly place: string;
  readonly onError: (error: unknown) => void;
  /** Starts the watch on the server. After a reconnect, sends the versions that are known already. */
  open(id: number): void;
  take?(change: MembershipChange): void;
  /** Notifies the subscriber if something has changed. */
  tell(): void;
  /** True once the server has sent the first state. */
  isKnown(): boolean;
  drop(): void;
}
interface Watch extends WatchParts {
  readonly id: number;
  /** Number of server errors in a row. */
  failures: number;
  hasFailed: boolean;
}

/** Milliseconds that a read waits for the connection. */
const readTimeout = 10_000;
/** Milliseconds until a watch that has failed or wasn't answered is started again. */
const firstRetryDelay = 5000;
const maxRetryDelay = 60_000;
/**
 * Errors that are retried a few times before the subscriber gets them. `resource-exhausted`: the backend has ended the
 * watch because too much happened at once, which may have been the fault of others.
 */
const retriedErrors: ReadonlySet<string> = new Set([
  'unavailable',
  'internal',
  'deadline-exceeded',
  'resource-exhausted',
]);
const maxFailures = 3;

const parentOf = (path: string) => path.slice(0, path.lastIndexOf('/'));
/** Returns the places of all watches that changes of these documents concern. */
const placesOf = (paths: Iterable<string>) => new Set([...paths].flatMap((path) => [path, parentOf(path)]));
const idOf = (path: string) => path.slice(path.lastIndexOf('/') + 1);

/**
 * The documents of the backend. All watches share one cache of the server's state. The player's own writes are
 * applied on top of it until the server has stored them, so that they show at once, online or offline.
 */
export class ServerDocuments implements Documents {
  private readonly known = new Map<string, Known>();
  private readonly watches = new Map<number, Watch>();
  /** In order. Includes stored ones whose effects may still be arriving, after a reconnect or for a new watch. */
  private readonly unconfirmed = new Set<OwnWrites>();
  /** Paths that have changed since the subscribers were last notified. */
  private readonly touched = new Set<string>();
  private readonly opened = new Set<number>();
  private isTelling = false;
  private watchCount = 0;
  private reminder: ReturnType<typeof setTimeout> | undefined;
  private reminderTime = firstRetryDelay;

  constructor(
    private readonly connection: ServerConnection,
    private readonly playerId: () => string,
  ) {}

  newId(): string {
    return randomId();
  }

  async get(path: DocumentPath): Promise<DocumentSnapshot> {
    // Offline, the state of a watched document is the best available.
    const view = this.connection.connected.value ? undefined : this.view(joined(path));
    if (view) return snapshot(path, view.data);
    const { data } = await this.fetch(path);
    return snapshot(path, data);
  }

  set(path: DocumentPath, data: object): Promise<void> {
    return this.commit([{ kind: 'set', path, data: data as WriteMap }]);
  }

  update(path: DocumentPath, changes: readonly FieldChange[] | object): Promise<void> {
    return this.commit([{ kind: 'update', path, changes: fieldChanges(changes) }]);
  }

  async add(collection: CollectionPath, data: object): Promise<string> {
    const id = this.newId();
    await this.set([...collection, id], data);
    return id;
  }

  delete(path: DocumentPath): Promise<void> {
    return this.commit([{ kind: 'delete', path }]);
  }

  async query(query: Query): Promise<DocumentSnapshot[]> {
    const found = await this.connection.request('query', { query }, { timeout: readTimeout });
    return (found as Array<{ id: string; data: StoredMap }>).map(({ id, data }) =>
      snapshot([...query.collection, id], data),
    );
  }

  watchDocument(
    path: DocumentPath,
    onValue: (document: DocumentSnapshot) => void,
    onError: (error: unknown) => void = reportRefused,
  ): Release {
    const key = joined(path);
    let last: DocumentSnapshot | undefined;
    this.hold(key);
    return this.watch({
      place: key,
      onError,
      open: (id) =>
        this.connection.tell('watchDocument', { watch: id, path, known: this.known.get(key)?.version }),
      tell: () => {
        const view = this.view(key);
        if (!view || (last && sameValue(last.data, view.data))) return;
        last = snapshot(path, view.data);
        onValue(last);
      },
      isKnown: () => this.known.get(key)?.version !== undefined,
      drop: () => this.letGo(key),
    });
  }

  watchQuery(
    query: Query,
    onValue: (documents: DocumentSnapshot[]) => void,
    onError: (error: unknown) => void = reportRefused,
  ): Release {
    const collection = joined(query.collection);
    const keyOf = (id: string) => `${collection}/${id}`;
    /** Undefined until the server has responded. */
    let members: Set<string> | undefined;
    let last: DocumentSnapshot[] | undefined;
    return this.watch({
      place: collection,
      onError,
      open: (id) => {
        const versions = [...(members ?? [])].map((member) => [
          member,
          this.known.get(keyOf(member))?.version,
        ]);
        this.connection.tell('watchQuery', { watch: id, query, known: Object.fromEntries(versions) });
      },
      take: ({ all, added = [], removed = [] }) => {
        const before = members ?? new Set();
        members = new Set(all ?? [...before, ...added]);
        for (const id of removed) members.delete(id);
        for (const id of members) if (!before.has(id)) this.hold(keyOf(id));
        for (const id of before) if (!members.has(id)) this.letGo(keyOf(id));
      },
      tell: () => {
        if (!members) return;
        const result = this.result(query, members, last);
        if (isSameResult(result, last)) return;
        last = result;
        onValue(result);
      },
      isKnown: () => members !== undefined,
      drop: () => {
        for (const id of members ?? []) this.letGo(keyOf(id));
      },
    });
  }

  batch(): WriteBatch & { commit(): Promise<void> } {
    const writes: Write[] = [];
    return Object.assign(collect(writes), { commit: () => this.commit([...writes]) });
  }

  pendingWrites(path: DocumentPath): Promise<void> | undefined {
    const own = [...this.unconfirmed].filter(({ documents }) => documents.has(joined(path)));
    return own.length > 0 ? Promise.allSettled(own.map(({ answer }) => answer)).then(() => {}) : undefined;
  }

  transaction<Answer>(
    run: (transaction: Transaction) => Promise<Answer>,
    { attempts = 30, signal }: TransactionOptions = {},
  ): Promise<Answer> {
    return retryOnConflict(attempts, async () => {
      const writes: Write[] = [];
      const reads = new Map<string, readonly [DocumentPath, number]>();
      const get = async (path: DocumentPath) => {
        if (writes.length > 0) throw readsFirst();
        const { version, data } = await this.fetch(path);
        if (!reads.has(joined(path))) reads.set(joined(path), [path, version]);
        return snapshot(path, data);
      };
      const answer = await unlessAborted(run(Object.assign(collect(writes), { get })), signal);
      const persistFor = this.playerId();
      await this.connection.request('commit', { writes, reads: [...reads.values()] }, { persistFor, signal });
      return answer;
    });
  }

  /** Sends the writes that an earlier run of the game couldn't send. */
  resume(unsent: readonly UnsentWrite[]): void {
    for (const write of unsent) {
      const { writes, reads } = fromText(write.text) as { writes?: Write[]; reads?: unknown };
      const send = (settled?: Settled) => this.connection.resume(write, { settled });
      // An aborted request has no writes any more.
      const answer = reads || !writes ? send() : this.show(writes, send);
      answer.catch((error) => console.error('A write of the last run was refused', error));
    }
  }

  /** Starts all watches again, after a reconnect or when another player has signed in. */
  reopen(): void {
    for (const watch of this.watches.values()) watch.open(watch.id);
  }

  /** Applies changes from the server. Subscribers are notified by the next `tell`. */
  take({ documents, queries, refused = [] }: Changes): void {
    for (const [path, version, data] of documents) {
      const known = this.known.get(path) ?? { holders: 0 };
      this.known.set(path, { ...known, version, data: data ?? undefined });
      this.touched.add(path);
      for (const own of this.unconfirmed) if (own.isStored) own.documents.delete(path);
    }
    for (const [id, change] of queries) {
      this.watches.get(id)?.take?.(change);
      this.opened.add(id);
    }
    for (const [path] of documents) if (this.known.get(path)?.holders === 0) this.known.delete(path);
    for (const [id, { code, message, details }] of refused) {
      const watch = this.watches.get(id);
      if (watch && retriedErrors.has(code) && watch.failures < maxFailures) {
        watch.failures += 1;
        watch.hasFailed = true;
        this.remind();
        continue;
      }
      this.drop(id);
      watch?.onError(new BackendError(code, message, details));
    }
  }

  /** Notifies all subscribers whose documents have changed. */
  tell(): void {
    if (this.isTelling) return;
    this.isTelling = true;
    if (this.connection.isCurrent) for (const own of this.unconfirmed) if (own.isStored) this.confirm(own);
    while (this.touched.size + this.opened.size > 0) {
      const places = placesOf(this.touched);
      const opened = new Set(this.opened);
      this.touched.clear();
      this.opened.clear();
      this.notify((watch) => opened.has(watch.id) || places.has(watch.place));
    }
    this.isTelling = false;
  }

  /**
   * Notifies all subscribers, or only those whom the player's own action concerns if updates are still arriving after a
   * reconnect. The others wait for these.
   */
  private tellSoon(concerns: (watch: Watch) => boolean): void {
    queueMicrotask(() => {
      this.connection.flush();
      if (this.touched.size + this.opened.size > 0) this.notify(concerns);
    });
  }

  private notify(concerns: (watch: Watch) => boolean): void {
    for (const watch of [...this.watches.values()]) {
      if (!concerns(watch) || !this.watches.has(watch.id)) continue;
      try {
        watch.tell();
      } catch (error) {
        console.error(`A watch of ${watch.place} failed`, error);
      }
    }
  }

  private watch(parts: WatchParts): Release {
    const id = ++this.watchCount;
    this.watches.set(id, { ...parts, id, failures: 0, hasFailed: false });
    parts.open(id);
    this.remind();
    // Notifies the new subscriber at once if another watch has the document already.
    this.opened.add(id);
    this.tellSoon((watch) => watch.id === id);
    return () => {
      if (this.drop(id)) this.connection.tell('unwatch', { watch: id });
    };
  }

  private remind(): void {
    this.reminder ??= setTimeout(() => {
      this.askAgain().then(
        (isOwed) => {
          this.reminder = undefined;
          this.reminderTime = isOwed ? Math.min(2 * this.reminderTime, maxRetryDelay) : firstRetryDelay;
          if (isOwed) this.remind();
        },
        // The connection is closed.
        () => {},
      );
    }, this.reminderTime);
  }

  /**
   * Starts unanswered watches again. Responses arrive in order, so whatever is still missing after a ping was lost.
   */
  private async askAgain(): Promise<boolean> {
    const isOwed = (watch: Watch) => watch.hasFailed || !watch.isKnown();
    const watches = [...this.watches.values()];
    for (const watch of watches) if (!isOwed(watch)) watch.failures = 0;
    if (!watches.some(isOwed)) return false;
    await this.connection.request('ping', {});
    const owed = watches.filter((watch) => this.watches.has(watch.id) && isOwed(watch));
    for (const watch of owed) {
      watch.hasFailed = false;
      watch.open(watch.id);
    }
    return owed.length > 0;
  }

  private drop(id: number): boolean {
    this.watches.get(id)?.drop();
    return this.watches.delete(id);
  }

  private hold(key: string): void {
    const known = this.known.get(key) ?? { holders: 0 };
    this.known.set(key, { ...known, holders: known.holders + 1 });
  }

  private letGo(key: string): void {
    const known = this.known.get(key);
    if (known && known.holders > 1) this.known.set(key, { ...known, holders: known.holders - 1 });
    else this.known.delete(key);
  }

  private async fetch(path: DocumentPath): Promise<{ version: number; data?: StoredMap }> {
    const answer = await this.connection.request('get', { path }, { timeout: readTimeout });
    const { version, data } = answer as { version: number; data: StoredMap | null };
    return { version, data: data ?? undefined };
  }

  private async commit(writes: readonly Write[]): Promise<void> {
    const persistFor = this.playerId();
    await this.show(writes, (settled) =>
      this.connection.request('commit', { writes }, { settled, persistFor }),
    );
  }

  /** Shows the writes on top of the server's state until their effects have arrived. */
  private show(writes: readonly Write[], send: (settled: Settled) => Promise<unknown>): Promise<unknown> {
    const documents = new Map<string, Write[]>();
    for (const write of writes) {
      const key = joined(write.path);
      documents.set(key, [...(documents.get(key) ?? []), write]);
    }
    const answer = send((isDone) => {
      own.isStored = isDone;
      if (!isDone) this.confirm(own);
    });
    const own: OwnWrites = { answer, documents, isStored: false };
    this.unconfirmed.add(own);
    const places = placesOf(documents.keys());
    for (const key of documents.keys()) this.touched.add(key);
    this.tellSoon((watch) => places.has(watch.place));
    return answer;
  }

  private confirm(own: OwnWrites): void {
    this.unconfirmed.delete(own);
    for (const key of own.documents.keys()) this.touched.add(key);
  }

  /** Returns a document with the player's pending writes applied; undefined while its state isn't known. */
  private view(key: string): { data: StoredMap | undefined } | undefined {
    const known = this.known.get(key);
    let view = known?.version === undefined ? undefined : { data: known.data };
    // Pending writes will be stored later than everything else, one after the other.
    let time = nowMillis();
    for (const { documents } of this.unconfirmed) {
      time += 1;
      for (const write of documents.get(key) ?? []) {
        if (write.kind === 'update' && !view?.data) continue;
        view = { data: applyWrite(view?.data, write, Timestamp.fromMillis(time)) };
      }
    }
    return view;
  }

  private result(query: Query, members: ReadonlySet<string>, last?: DocumentSnapshot[]): DocumentSnapshot[] {
    const collection = joined(query.collection);
    const keys = new Set([...members].map((id) => `${collection}/${id}`));
    for (const { documents } of this.unconfirmed) {
      for (const key of documents.keys()) if (parentOf(key) === collection) keys.add(key);
    }
    const found = [...keys].flatMap((key) => {
      const data = this.view(key)?.data;
      return data && matches(query, { id: idOf(key), data }) ? [{ id: idOf(key), data }] : [];
    });
    return resultOf(query, found, last);
  }
}
