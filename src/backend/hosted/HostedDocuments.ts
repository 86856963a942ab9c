import {
  doc,
  FieldPath,
  type Firestore,
  getDoc,
  getDocs,
  onSnapshot,
  runTransaction,
  type SnapshotMetadata,
  type Unsubscribe,
  waitForPendingWrites,
  writeBatch,
} from 'firebase/firestore';
import { filter, firstValueFrom, of, Subject, startWith, timeout } from 'rxjs';
import type { Release } from '../../state/Disposer';
import { BackendError } from '../BackendError';
import type {
  CollectionPath,
  DocumentPath,
  DocumentSnapshot,
  Documents,
  FieldChange,
  Query,
  Transaction,
  TransactionOptions,
  WriteBatch,
  WriteMap,
} from '../Documents';
import {
  answersFor,
  collect,
  isSameResult,
  joined,
  readsFirst,
  reportRefused,
  resultOf,
  snapshot,
  takenBack,
  whileOvertaken,
} from '../shared/documents';
import { randomId } from '../shared/protocol';
import { sameValue } from '../shared/values';
import type { Write } from '../shared/writes';
import { translated } from './hostedError';
import { findsNothing, toHostedQuery } from './hostedQuery';
import { fromHostedMap, toHostedChange, toHostedMap } from './hostedValues';

interface Watch {
  /** Whether it shows the document. */
  shows(path: string): boolean;
  /** It shows writes of the player's own that the project has not carried out yet. */
  isAhead: boolean;
  /** How often it heard something. */
  count: number;
}

/** How long a write waits at most until the watches have seen what became of it. */
const longestEcho = 2000;

/** What changes documents there: a batch or a transaction. */
interface Writer {
  set(at: ReturnType<typeof doc>, data: Record<string, unknown>): unknown;
  update(at: ReturnType<typeof doc>, data: Record<string, unknown>): unknown;
  update(at: ReturnType<typeof doc>, field: FieldPath, value: unknown, ...more: unknown[]): unknown;
  delete(at: ReturnType<typeof doc>): unknown;
}

/**
 * The documents of the hosted project. Its own client keeps what was read and written for times without a line, and
 * shows the player's own writes at once.
 */
export class HostedDocuments implements Documents {
  private readonly watches = new Set<Watch>();
  private readonly heard = new Subject<void>();
  private readonly unconfirmed = new Map<readonly Write[], Promise<unknown>>();
  /** Writes of the last run. Nobody can tell which documents they are for. */
  private earlier: Promise<void> | undefined;

  constructor(
    private readonly store: Firestore,
    private readonly playerId: () => string,
  ) {
    this.earlier = waitForPendingWrites(store)
      .catch(() => {})
      .finally(() => {
        this.earlier = undefined;
      });
  }

  newId(): string {
    return randomId();
  }

  async get(path: DocumentPath): Promise<DocumentSnapshot> {
    const found = await this.answered(getDoc(this.at(path)));
    return snapshot(path, found.exists() ? fromHostedMap(found.data(), joined(path)) : undefined);
  }

  set(path: DocumentPath, data: WriteMap): Promise<void> {
    return this.commit([{ kind: 'set', path, data }]);
  }

  update(path: DocumentPath, changes: readonly FieldChange[]): Promise<void> {
    return this.commit([{ kind: 'update', path, changes }]);
  }

  async add(collection: CollectionPath, data: WriteMap): Promise<string> {
    const id = this.newId();
    await this.set([...collection, id], data);
    return id;
  }

  delete(path: DocumentPath): Promise<void> {
    return this.commit([{ kind: 'delete', path }]);
  }

  async query(query: Query): Promise<DocumentSnapshot[]> {
    if (findsNothing(query)) return [];
    const { docs } = await this.answered(getDocs(toHostedQuery(this.store, query)));
    return resultOf(query, docs.map(found));
  }

  watchDocument(
    path: DocumentPath,
    onValue: (document: DocumentSnapshot) => void,
    onError: (error: unknown) => void = reportRefused,
  ): Release {
    const key = joined(path);
    let last: DocumentSnapshot | undefined;
    return this.watch(
      (other) => other === key,
      (hear, fail) =>
        onSnapshot(
          this.at(path),
          { includeMetadataChanges: true },
          (now) =>
            hear(now.metadata, () => {
              // The client can't know yet whether there is a document that it never saw.
              if (!last && !now.exists() && now.metadata.fromCache) return;
              const data = now.exists() ? fromHostedMap(now.data(), key) : undefined;
              if (last && sameValue(last.data, data)) return;
              last = snapshot(path, data);
              onValue(last);
            }),
          fail,
        ),
      onError,
    );
  }

  watchQuery(
    query: Query,
    onValue: (documents: DocumentSnapshot[]) => void,
    onError: (error: unknown) => void = reportRefused,
  ): Release {
    let last: DocumentSnapshot[] | undefined;
    if (findsNothing(query)) {
      let isWatched = true;
      queueMicrotask(() => isWatched && onValue([]));
      return () => {
        isWatched = false;
      };
    }
    return this.watch(
      (path) => last?.some((document) => joined(document.path) === path) ?? false,
      (hear, fail) =>
        onSnapshot(
          toHostedQuery(this.store, query),
          { includeMetadataChanges: true },
          ({ docs, metadata }) =>
            hear(metadata, () => {
              // What the client happens to have kept may be a part of the list.
              if (!last && metadata.fromCache) return;
              const result = resultOf(query, docs.map(found), last);
              if (isSameResult(result, last)) return;
              last = result;
              onValue(result);
            }),
          fail,
        ),
      onError,
    );
  }

  batch(): WriteBatch & { commit(): Promise<void> } {
    const writes: Write[] = [];
    return Object.assign(collect(writes), { commit: () => this.commit([...writes]) });
  }

  pendingWrites(path: DocumentPath): Promise<void> | undefined {
    const answers = [...answersFor(path, this.unconfirmed), ...(this.earlier ? [this.earlier] : [])];
    return answers.length > 0 ? Promise.allSettled(answers).then(() => {}) : undefined;
  }

  transaction<Answer>(
    run: (transaction: Transaction) => Promise<Answer>,
    { attempts = 30, signal }: TransactionOptions = {},
  ): Promise<Answer> {
    return whileOvertaken(attempts, async () => {
      let heard: ReadonlyArray<readonly [Watch, number]> = [];
      const answer = await this.answered(
        runTransaction(
          this.store,
          async (hosted) => {
            const writes: Write[] = [];
            const missing = new Set<string>();
            const get = async (path: DocumentPath) => {
              if (writes.length > 0) throw readsFirst();
              const now = await hosted.get(this.at(path));
              if (!now.exists()) missing.add(joined(path));
              return snapshot(path, now.exists() ? fromHostedMap(now.data(), joined(path)) : undefined);
            };
            const result = await run(Object.assign(collect(writes), { get }));
            if (signal?.aborted) throw takenBack();
            for (const { kind, path } of writes) {
              if (kind === 'update' && missing.has(joined(path))) throw noDocument(path);
              missing.delete(joined(path));
            }
            this.write(hosted, writes);
            heard = this.showing(writes).map((watch) => [watch, watch.count]);
            return result;
          },
          // Without a line its own attempts would go on for many minutes.
          { maxAttempts: 1 },
        ),
        'overtaken',
      );
      await this.until(() =>
        heard.every(([watch, count]) => !this.watches.has(watch) || watch.count > count),
      );
      return answer;
    });
  }

  private at(path: DocumentPath) {
    return doc(this.store, joined(path));
  }

  private async commit(writes: readonly Write[]): Promise<void> {
    const batch = writeBatch(this.store);
    this.write(batch, writes);
    const answer = this.answered(batch.commit());
    this.unconfirmed.set(writes, answer);
    try {
      await answer;
    } finally {
      this.unconfirmed.delete(writes);
    }
    await this.until(() => !this.showing(writes).some(({ isAhead }) => isAhead));
  }

  private write(writer: Writer, writes: readonly Write[]): void {
    for (const write of writes) {
      const at = this.at(write.path);
      if (write.kind === 'delete') writer.delete(at);
      else if (write.kind === 'set') writer.set(at, toHostedMap(write.data));
      else if (write.changes.length === 0) writer.update(at, {});
      else {
        for (const changes of apart(write.changes)) {
          const [first, ...more] = changes.map(
            ([path, value]) => [new FieldPath(...path), toHostedChange(value)] as const,
          );
          if (first) writer.update(at, ...first, ...more.flat());
        }
      }
    }
  }

  private watch(
    shows: Watch['shows'],
    open: (
      hear: (metadata: SnapshotMetadata, tell: () => void) => void,
      fail: (error: unknown) => void,
    ) => Unsubscribe,
    onError: (error: unknown) => void,
  ): Release {
    const watch: Watch = { shows, isAhead: false, count: 0 };
    const drop = () => {
      this.watches.delete(watch);
      this.heard.next();
    };
    const hear = (metadata: SnapshotMetadata, tell: () => void) => {
      try {
        tell();
      } catch (error) {
        console.error('A watch failed', error);
      }
      watch.isAhead = metadata.hasPendingWrites;
      watch.count += 1;
      this.heard.next();
    };
    this.watches.add(watch);
    const stop = open(hear, (error) => {
      drop();
      onError(this.refusal(error));
    });
    return () => {
      stop();
      drop();
    };
  }

  private showing(writes: readonly Write[]): Watch[] {
    return [...this.watches].filter((watch) => writes.some(({ path }) => watch.shows(joined(path))));
  }

  /** Whoever wrote finds what became of it in the watches: they hear of it a moment after the answer. */
  private async until(isTold: () => boolean): Promise<void> {
    const giveUp = { first: longestEcho, with: () => of(undefined) };
    await firstValueFrom(this.heard.pipe(startWith(undefined), filter(isTold), timeout(giveUp)));
  }

  private async answered<Answer>(asked: Promise<Answer>, conflict?: 'overtaken'): Promise<Answer> {
    try {
      return await asked;
    } catch (error) {
      const refusal = this.refusal(error);
      // A document that was changed or made since it was read: a condition does not hold any more.
      const isConflict = conflict && refusal instanceof BackendError && refusal !== error;
      if (!isConflict || !['failed-precondition', 'already-exists'].includes(refusal.code)) throw refusal;
      throw new BackendError('aborted', refusal.message);
    }
  }

  /** The rules refuse whoever is signed out as they refuse everybody else. */
  private refusal(error: unknown): unknown {
    const refusal = translated(error);
    const isForeign = refusal instanceof BackendError && refusal.code === 'permission-denied';
    return isForeign && !this.playerId() ? new BackendError('unauthenticated', refusal.message) : refusal;
  }
}

const found = (now: { id: string; ref: { path: string }; data(): object }) => ({
  id: now.id,
  data: fromHostedMap(now.data(), now.ref.path),
});

const noDocument = (path: DocumentPath) =>
  new BackendError('not-found', `No document to update: ${joined(path)}`);

/** Changes of which one lies within another may not stand in the same update: they follow each other. */
function apart(changes: readonly FieldChange[]): FieldChange[][] {
  const parts: FieldChange[][] = [[]];
  for (const change of changes) {
    if (parts.at(-1)?.some(([path]) => overlap(path, change[0]))) parts.push([]);
    parts.at(-1)?.push(change);
  }
  return parts;
}

const overlap = (one: readonly string[], other: readonly string[]) =>
  one.slice(0, other.length).every((key, at) => key === other[at]);
