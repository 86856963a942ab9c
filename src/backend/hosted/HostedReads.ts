import {
  type DocumentReference,
  type DocumentSnapshot,
  doc,
  type Firestore,
  getDocsFromServer,
  onSnapshot,
  runTransaction,
  type Unsubscribe,
} from 'firebase/firestore';
import type { DocumentPath, Query } from '../Documents';
import { joined } from '../shared/documents';
import type { Changes } from '../shared/protocol';
import { arrange } from '../shared/queries';
import { hostedDocumentFormat } from './hostedDocumentFormat';
import { refusalText, signedOut } from './hostedError';
import { findsNothing, toHostedQuery } from './hostedQuery';
import type { ServerMessageBatch } from './ServerMessageBatch';

interface Lookup {
  readonly key: string;
  isOutdated: boolean;
}

/** Reads and watches documents in the project itself, whose access rules say who may. */
export class HostedReads {
  private readonly watches = new Map<number, Unsubscribe>();
  private readonly lookups = new Set<Lookup>();

  constructor(
    private readonly store: Firestore,
    private readonly playerId: () => string,
    private readonly batch: ServerMessageBatch,
    /** Settles when the player's own writes to the document, or to those above it, have been answered. */
    private readonly written: (path: readonly string[]) => Promise<unknown> | undefined,
  ) {}

  /** The document as the project has it now. Where a watch has missed that, the game learns it from here. */
  async get(path: DocumentPath): Promise<unknown> {
    const key = joined(path);
    const lookup: Lookup = { key, isOutdated: false };
    this.lookups.add(lookup);
    try {
      const found = toldOf(key, (await lookUp(doc(this.store, key))).data());
      if (!lookup.isOutdated) this.batch.addDocument(found);
      const [, version, data] = found;
      return { version, data };
    } finally {
      this.lookups.delete(lookup);
    }
  }

  async query(query: Query): Promise<unknown> {
    if (findsNothing(query)) return [];
    // What the client has kept would pass for the whole answer when the connection is lost.
    const { docs } = await getDocsFromServer(toHostedQuery(this.store, query));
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
          // The client can't know yet whether there is a document that it never saw.
          if (!now.exists() && now.metadata.fromCache) return;
          this.tell(now.ref.path, now.data());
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
          // What the client happens to have kept may be a part of the list.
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
        },
        fail,
      ),
    );
  }

  unwatch(watch: number): void {
    this.watches.get(watch)?.();
    this.watches.delete(watch);
  }

  close(): void {
    for (const stop of this.watches.values()) stop();
    this.watches.clear();
  }

  /** What a watch tells may be newer than what a lookup is about to bring. */
  private tell(path: string, stored: object | undefined): void {
    for (const lookup of this.lookups) if (lookup.key === path) lookup.isOutdated = true;
    this.batch.addDocument(toldOf(path, stored));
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
    // The chat of a new game may be read as soon as the game is there, and that is on its way.
    const earlier = this.written(path);
    const stop = begin((error) => {
      if (!earlier) refuse(error);
      else void earlier.then(() => this.watches.get(watch) === stop && this.open(watch, path, begin));
    });
    this.watches.set(watch, stop);
  }
}

/**
 * `getDoc` is answered from an open watch, even if that has missed the latest change: a write that relies on it would
 * be refused again and again. Only transactions always ask the project. This one ends before it would write anything.
 */
async function lookUp(document: DocumentReference): Promise<DocumentSnapshot> {
  let found: DocumentSnapshot | undefined;
  const done = new Error('Nothing to write');
  try {
    await runTransaction(
      document.firestore,
      async (transaction) => {
        found = await transaction.get(document);
        throw done;
      },
      { maxAttempts: 1 },
    );
  } catch (error) {
    if (error !== done) throw error;
  }
  return found!;
}

function toldOf(path: string, stored: object | undefined): Changes['documents'][number] {
  if (!stored) return [path, 0, null];
  const { version, data } = hostedDocumentFormat.read(stored, path);
  return [path, version, data];
}
