import type { Release } from '../../state/Disposer';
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
import { type Changes, randomId } from '../shared/protocol';
import { matches } from '../shared/queries';
import { fromText, sameValue } from '../shared/values';
import type { Write } from '../shared/writes';
import { KnownDocuments } from './KnownDocuments';
import type { UnsentWrite } from './Outbox';
import { OwnWrites } from './OwnWrites';
import type { RequestOptions } from './PendingRequests';
import type { ServerConnection } from './ServerConnection';
import { parentOf, Watches } from './Watches';

type Settled = NonNullable<RequestOptions['settled']>;

/** Milliseconds that a read waits for the connection. */
const readTimeout = 10_000;
const idOf = (path: string) => path.slice(path.lastIndexOf('/') + 1);

/**
 * The documents of the backend. What the game shows of a watched document is what the server has said last, with the
 * player's own writes on top that it doesn't include yet. The connection passes on only whole updates, so that all
 * watches show the same moment.
 */
export class ServerDocuments implements Documents {
  private readonly watches: Watches;
  private readonly known = new KnownDocuments();
  private readonly own: OwnWrites;

  constructor(
    private readonly connection: ServerConnection,
    private readonly playerId: () => string,
  ) {
    this.watches = new Watches(connection);
    this.own = new OwnWrites(this.watches.touch);
  }

  newId(): string {
    return randomId();
  }

  async get(path: DocumentPath): Promise<DocumentSnapshot> {
    // Offline, the state of a watched document is the best available.
    const shown = this.connection.connected.value ? undefined : this.shown(joined(path));
    if (shown) return snapshot(path, shown.data);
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
    this.known.hold(key);
    return this.watches.add({
      place: key,
      onError,
      open: (id) =>
        this.connection.tell('watchDocument', { watch: id, path, known: this.known.versionOf(key) }),
      tell: () => {
        const shown = this.shown(key);
        if (!shown || (last && sameValue(last.data, shown.data))) return;
        last = snapshot(path, shown.data);
        onValue(last);
      },
      isKnown: () => this.known.get(key) !== undefined,
      drop: () => this.known.letGo(key),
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
    return this.watches.add({
      place: collection,
      onError,
      open: (id, isAgain) => {
        // A new watch may be answered only when these are gone already.
        const early = isAgain ? this.known.earlyDocuments.map(([path]) => path) : [];
        const ids = [...(members ?? []), ...early.filter((path) => parentOf(path) === collection).map(idOf)];
        const versions = ids.map((member) => [member, this.known.versionOf(keyOf(member))]);
        this.connection.tell('watchQuery', { watch: id, query, known: Object.fromEntries(versions) });
      },
      take: ({ all, added = [], removed = [] }) => {
        const before = members ?? new Set();
        members = new Set(all ?? [...before, ...added]);
        for (const id of removed) members.delete(id);
        for (const id of members) if (!before.has(id)) this.known.hold(keyOf(id));
        for (const id of before) if (!members.has(id)) this.known.letGo(keyOf(id));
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
        for (const id of members ?? []) this.known.letGo(keyOf(id));
      },
    });
  }

  batch(): WriteBatch & { commit(): Promise<void> } {
    const writes: Write[] = [];
    return Object.assign(collect(writes), { commit: () => this.commit([...writes]) });
  }

  pendingWrites(path: DocumentPath): Promise<void> | undefined {
    return this.own.whenAnswered(joined(path));
  }

  transaction<Answer>(
    run: (transaction: Transaction) => Promise<Answer>,
    { attempts = 30, signal, timeout, isRepeated }: TransactionOptions = {},
  ): Promise<Answer> {
    // Somebody else may have signed in by the time all is read.
    const player = this.playerId();
    const persistFor = isRepeated ? undefined : player;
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
      const request = { writes, reads: [...reads.values()], player };
      await this.connection.request('commit', request, { persistFor, signal, timeout });
      return answer;
    });
  }

  /** Sends the writes that an earlier run of the game, or another tab, couldn't send. */
  resume(unsent: readonly UnsentWrite[]): void {
    for (const write of unsent) {
      if (this.connection.isPending(write.id)) continue;
      const { writes, reads } = fromText(write.text) as { writes?: Write[]; reads?: unknown };
      const send = (settled?: Settled) => this.connection.resume(write, { settled });
      // An aborted request has no writes any more.
      const answer = reads || !writes ? send() : this.show(writes, send);
      answer.catch((error) => console.error('A write of the last run was refused', error));
    }
  }

  /** Starts all watches again, after a reconnect or when another player has signed in. */
  reopen(): void {
    this.watches.reopen();
  }

  /** Applies changes from the server. Subscribers are notified by the next `tell`. */
  take({ documents, queries, refused = [] }: Changes): void {
    for (const [id, change] of queries) this.watches.take(id, change);
    for (const document of documents) this.takeDocument(document);
    for (const refusal of refused) this.watches.refuse(refusal);
  }

  /** Keeps the documents of an update that has broken off for the next one. */
  takeEarly({ documents }: Changes): void {
    this.known.takeEarly(documents);
  }

  /** Called when an update is complete. Notifies all subscribers whose documents have changed. */
  tell(): void {
    for (const document of this.known.earlyDocuments) this.takeDocument(document);
    if (this.connection.isCurrent) this.own.allArrived();
    this.watches.tell();
  }

  private takeDocument(document: Changes['documents'][number]): void {
    const [path] = document;
    this.known.take(document);
    this.own.arrived(path);
    this.watches.touch(path);
  }

  private async fetch(path: DocumentPath): Promise<{ version: number; data?: StoredMap }> {
    const answer = await this.connection.request('get', { path }, { timeout: readTimeout });
    const { version, data } = answer as { version: number; data: StoredMap | null };
    return { version, data: data ?? undefined };
  }

  private async commit(writes: readonly Write[]): Promise<void> {
    const persistFor = this.playerId();
    await this.show(writes, (settled) =>
      this.connection.request('commit', { writes, player: persistFor }, { settled, persistFor }),
    );
  }

  /** Shows the writes on top of the server's state until their effects have arrived. */
  private show(writes: readonly Write[], send: (settled: Settled) => Promise<unknown>): Promise<unknown> {
    const answer = send((isStored) => {
      this.own.settle(writes, isStored);
      this.watches.tellSoon();
    });
    this.own.add(writes, answer);
    this.watches.tellSoon();
    return answer;
  }

  /** Undefined while nothing is known about the document. */
  private shown(key: string): { data?: StoredMap } | undefined {
    return this.own.applyTo(key, this.known.get(key));
  }

  private result(query: Query, members: ReadonlySet<string>, last?: DocumentSnapshot[]): DocumentSnapshot[] {
    const collection = joined(query.collection);
    const keys = new Set([...members].map((id) => `${collection}/${id}`));
    for (const key of this.own.paths) if (parentOf(key) === collection) keys.add(key);
    const found = [...keys].flatMap((key) => {
      const data = this.shown(key)?.data;
      return data && matches(query, { id: idOf(key), data }) ? [{ id: idOf(key), data }] : [];
    });
    return resultOf(query, found, last);
  }
}
