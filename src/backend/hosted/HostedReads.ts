import {
  type DocumentSnapshot,
  doc,
  type Firestore,
  getDocsFromServer,
  onSnapshot,
  runTransaction,
  type Unsubscribe,
} from 'firebase/firestore';
import { delayMilliseconds } from '../../state/waits';
import type { DocumentPath, Query } from '../Documents';
import { joined } from '../shared/documents';
import { type Changes, documentLimit, receiptPath, uploadTime } from '../shared/protocol';
import { arrange } from '../shared/queries';
import { hostedDocumentFormat } from './hostedDocumentFormat';
import { refusalText, signedOut } from './hostedError';
import { findsNothing, toHostedQuery } from './hostedQuery';
import type { ServerMessageBatch } from './ServerMessageBatch';

/** A watch that has no result from the project yet. */
interface OpeningWatch {
  readonly path: string;
  readonly opened: Promise<void>;
  readonly done: () => void;
}

type ToldDocument = Changes['documents'][number];

/** Milliseconds after which a watch has missed what a lookup has found. */
const watchDelay = 3000;
/** Milliseconds between two tests of the connection while a result is awaited. */
const testPause = 3000;
/** Milliseconds after which the last successful test doesn't count any more. */
const testValidity = 9000;
/** Milliseconds in which the longest document arrives. What takes longer was lost. */
const longestWait = uploadTime(documentLimit);

interface Lookup {
  readonly key: string;
  isOutdated: boolean;
}

/** Reads and watches documents directly in the project, which checks its own access rules. */
export class HostedReads {
  private readonly watches = new Map<number, Unsubscribe>();
  private readonly opening = new Map<number, OpeningWatch>();
  private readonly lookups = new Set<Lookup>();
  private isTesting = false;
  private lastTest = -Infinity;

  constructor(
    private readonly store: Firestore,
    private readonly playerId: () => string,
    private readonly batch: ServerMessageBatch,
    /**
     * Settles when the player's pending writes to the document and its parents have been answered; undefined if there
     * are none.
     */
    private readonly written: (path: readonly string[]) => Promise<unknown> | undefined,
  ) {}

  /**
   * True if the project still answers while a result is awaited. Then the result is just long: its package doesn't tell how
   * much of it has arrived.
   */
  get isReceiving(): boolean {
    return performance.now() - this.lastTest < testValidity;
  }

  /** Returns the project's current state of a document. */
  async get(path: DocumentPath): Promise<unknown> {
    const found = this.patiently(lookUp(this.store, joined(path)));
    this.catchUp(path, found).catch(() => {});
    const [, version, data] = await found;
    return { version, data };
  }

  /**
   * Passes a document that was looked up on to watches that have missed it. Usually they get it themselves soon,
   * together with everything else that has changed; before that, players would see only a part of the change.
   */
  private async catchUp(path: DocumentPath, found: Promise<ToldDocument>): Promise<void> {
    const lookup: Lookup = { key: joined(path), isOutdated: false };
    this.lookups.add(lookup);
    try {
      const document = await found;
      await delayMilliseconds(watchDelay);
      // A write that is still pending would count twice if the document had it already.
      if (!lookup.isOutdated && !this.written(path)) this.batch.addDocument(document);
    } finally {
      this.lookups.delete(lookup);
    }
  }

  async query(query: Query): Promise<unknown> {
    if (findsNothing(query)) return [];
    // Offline, `getDocs` would return the cached part of the result as if it were complete.
    const { docs } = await this.patiently(getDocsFromServer(toHostedQuery(this.store, query)));
    return arrange(
      query,
      docs.map((found) => ({
        id: found.id,
        data: hostedDocumentFormat.read(found.data(), found.ref.path).data,
      })),
    );
  }

  watchDocument(watch: number, path: DocumentPath): void {
    this.open(watch, path, (fail) =>
      onSnapshot(
        doc(this.store, joined(path)),
        { includeMetadataChanges: true },
        (now) => {
          // The client doesn't know yet whether a document exists that isn't in its cache.
          if (!now.exists() && now.metadata.fromCache) return;
          this.tell(now.ref.path, now.data());
          // What the cache has may lack the player's last writes.
          if (!now.metadata.fromCache) this.opened(watch);
        },
        fail,
      ),
    );
  }

  watchQuery(watch: number, query: Query): void {
    if (findsNothing(query)) {
      this.unwatch(watch);
      this.batch.addResult(watch, []);
      return;
    }
    let isTold = false;
    this.open(watch, query.collection, (fail) =>
      onSnapshot(
        toHostedQuery(this.store, query),
        { includeMetadataChanges: true },
        (now) => {
          // The cache may contain only a part of the result.
          if (!isTold && now.metadata.fromCache) return;
          const news = isTold
            ? now.docChanges().flatMap((change) => (change.type === 'removed' ? [] : [change.doc]))
            : now.docs;
          isTold = true;
          for (const found of news) this.tell(found.ref.path, found.data());
          this.batch.addResult(
            watch,
            now.docs.map(({ id }) => id),
          );
          this.opened(watch);
        },
        fail,
      ),
    );
  }

  unwatch(watch: number): void {
    this.watches.get(watch)?.();
    this.watches.delete(watch);
    this.opened(watch);
  }

  /**
   * Settles when all watches that show one of these documents have a result from the project; undefined if they have
   * one already.
   */
  whenOpen(documents: ReadonlySet<string>): Promise<unknown> | undefined {
    const places = new Set([...documents].flatMap((path) => [path, path.slice(0, path.lastIndexOf('/'))]));
    const waiting = [...this.opening.values()].filter(({ path }) => places.has(path));
    return waiting.length > 0 ? Promise.all(waiting.map(({ opened }) => opened)) : undefined;
  }

  close(): void {
    for (const stop of this.watches.values()) stop();
    this.watches.clear();
  }

  private async patiently<Result>(result: Promise<Result>): Promise<Result> {
    const end = performance.now() + longestWait;
    const tests = setInterval(() => {
      if (performance.now() < end) void this.testConnection();
    }, testPause);
    try {
      return await result;
    } finally {
      clearInterval(tests);
    }
  }

  /** Looks up a document that doesn't exist, which is the shortest question. */
  private async testConnection(): Promise<void> {
    if (this.isTesting || performance.now() - this.lastTest < testPause) return;
    this.isTesting = true;
    try {
      await lookUp(this.store, joined(receiptPath(this.playerId(), 'none')));
      this.lastTest = performance.now();
    } catch {
      // The result that is awaited will fail, too.
    }
    this.isTesting = false;
  }

  /**
   * Passes on a document from a watch. It may be newer than the result of a pending lookup, which is then ignored.
   */
  private tell(path: string, stored: object | undefined): void {
    for (const lookup of this.lookups) if (lookup.key === path) lookup.isOutdated = true;
    this.batch.addDocument(toldOf(path, stored));
  }

  private opened(watch: number): void {
    this.opening.get(watch)?.done();
    this.opening.delete(watch);
  }

  private open(
    watch: number,
    path: readonly string[],
    begin: (fail: (error: unknown) => void) => Unsubscribe,
  ): void {
    this.unwatch(watch);
    const refuse = (error: unknown) => {
      this.watches.delete(watch);
      this.batch.addRefusal(watch, refusalText(error, this.playerId()));
    };
    if (!this.playerId()) {
      refuse(signedOut());
      return;
    }
    // A new game's chat can't be read before the game is stored. If the watch is refused while such a write is
    // pending, it is started again afterwards.
    const earlier = this.written(path);
    let done = () => {};
    const opened = new Promise<void>((resolve) => {
      done = resolve;
    });
    this.opening.set(watch, { path: joined(path), opened, done });
    const stop = begin((error) => {
      this.opened(watch);
      if (!earlier) refuse(error);
      else void earlier.then(() => this.watches.get(watch) === stop && this.open(watch, path, begin));
    });
    this.watches.set(watch, stop);
  }
}

/**
 * Reads a document inside a transaction that ends before it writes. `getDoc` would return the state of an open watch,
 * even if that has missed the latest change, and a write based on it would be refused again and again. Only
 * transactions always ask the project.
 */
async function lookUp(store: Firestore, path: string): Promise<ToldDocument> {
  let found: DocumentSnapshot | undefined;
  const done = new Error('Nothing to write');
  try {
    await runTransaction(
      store,
      async (transaction) => {
        found = await transaction.get(doc(store, path));
        throw done;
      },
      { maxAttempts: 1 },
    );
  } catch (error) {
    if (error !== done) throw error;
  }
  return toldOf(path, found!.data());
}

function toldOf(path: string, stored: object | undefined): ToldDocument {
  if (!stored) return [path, 0, null];
  const { version, data } = hostedDocumentFormat.read(stored, path);
  return [path, version, data];
}
