import {
  type DocumentSnapshot,
  FieldPath,
  type Firestore,
  type Query as HostedQuery,
  Timestamp,
  type Transaction,
} from 'firebase-admin/firestore';
import { BackendError } from '../../src/backend/BackendError';
import type { DocumentPath, Query } from '../../src/backend/Documents';
import { HostedDocumentFormat } from '../../src/backend/shared/HostedDocumentFormat';
import { arrange, matches } from '../../src/backend/shared/queries';
import type { StoredDocument } from '../documents/DocumentSource';

export const documentFormat = new HostedDocumentFormat(Timestamp);

/** Most documents that a run may read. */
const maxRead = 10_000;

interface Waiting {
  readonly path: DocumentPath;
  tell(found: StoredDocument | undefined): void;
  fail(error: unknown): void;
}

/** Reads documents within a transaction of the hosted project. */
export class TransactionReads {
  private waiting: Waiting[] = [];
  private count = 0;
  /** The highest version of all documents that were read. */
  newest = 0;

  constructor(
    private readonly store: Firestore,
    private readonly transaction: Transaction,
  ) {}

  /** Reads that are started in the same step are sent together. */
  get(path: DocumentPath): Promise<StoredDocument | undefined> {
    return new Promise((tell, fail) => {
      if (this.waiting.push({ path, tell, fail }) === 1) queueMicrotask(() => void this.readWaiting());
    });
  }

  async query(query: Query): Promise<StoredDocument[]> {
    const { docs } = await this.transaction.get(toHostedQuery(this.store, query));
    return this.takeAll(query, docs);
  }

  /** Reads outside of the transaction, and so without locks. */
  async peek(query: Query): Promise<StoredDocument[]> {
    const { collection, ids } = query;
    if (!ids) return this.takeAll(query, (await toHostedQuery(this.store, query).get()).docs);
    const refs = [...new Set(ids)].map((id) => this.store.doc([...collection, id].join('/')));
    return this.takeAll(query, refs.length > 0 ? await this.store.getAll(...refs) : []);
  }

  private async readWaiting(): Promise<void> {
    const waiting = this.waiting.splice(0);
    try {
      const refs = waiting.map(({ path }) => this.store.doc(path.join('/')));
      const found = await this.transaction.getAll(...refs);
      for (const [at, { path, tell }] of waiting.entries()) {
        const data = found[at]?.data();
        tell(data && this.take(path, data));
      }
    } catch (error) {
      for (const { fail } of waiting) fail(error);
    }
  }

  private takeAll(query: Query, snapshots: readonly DocumentSnapshot[]): StoredDocument[] {
    const found = snapshots.flatMap((one) => {
      const data = one.data();
      return data ? [this.take(one.ref.path.split('/'), data)] : [];
    });
    return arrange(
      query,
      found.filter((document) => matches(query, document)),
    );
  }

  private take(path: DocumentPath, stored: object): StoredDocument {
    this.count += 1;
    if (this.count > maxRead) throw new BackendError('resource-exhausted', 'The request reads too much');
    const document = { id: path.at(-1)!, path, ...documentFormat.read(stored, path.join('/')) };
    this.newest = Math.max(this.newest, document.version);
    return document;
  }
}

function toHostedQuery(store: Firestore, query: Query): HostedQuery {
  const { where = [], orderBy = [], startAfter, endBefore, limit = maxRead + 1 } = query;
  let asked: HostedQuery = store.collection(query.collection.join('/'));
  for (const { field, is, value } of where) {
    // Each choice may be a list, which is written differently inside of another one.
    const wanted =
      is === 'in' && Array.isArray(value)
        ? value.map((choice) => documentFormat.writeValue(choice))
        : documentFormat.writeValue(value);
    asked = asked.where(new FieldPath(...field), is, wanted);
  }
  for (const { field, descending } of orderBy) {
    asked = asked.orderBy(new FieldPath(...field), descending ? 'desc' : 'asc');
  }
  if (orderBy.length === 0 && (startAfter || endBefore)) asked = asked.orderBy(FieldPath.documentId());
  if (startAfter) asked = asked.startAfter(...startAfter.map((value) => documentFormat.writeValue(value)));
  if (endBefore) asked = asked.endBefore(...endBefore.map((value) => documentFormat.writeValue(value)));
  return asked.limit(Math.min(limit, maxRead + 1));
}
