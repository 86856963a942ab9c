import type { Release } from '../state/Disposer';
import type {
  AnyFields,
  CollectionPath,
  DocumentPath,
  DocumentSnapshot,
  Documents,
  Query,
  StoredMap,
  WriteMap,
} from './Documents';
import type { FieldChanges } from './FieldChanges';
import { checkedId } from './shared/ids';

/** Converts between documents and records. If `read` throws, the operation fails. */
export interface Converter<Record> {
  read(data: StoredMap, id: string): Record;
  write(record: Record): WriteMap;
}

/**
 * A collection whose documents are read and written as records. `Stored` has their stored field names, for queries
 * and changes.
 */
export class TypedCollection<Record, Stored> {
  constructor(
    private readonly documents: Documents,
    readonly path: CollectionPath<Stored>,
    private readonly converter: Converter<Record>,
  ) {}

  document(id: string): DocumentPath<Stored> {
    return [...this.path, checkedId(id)];
  }

  /** Returns undefined if the document doesn't exist. */
  async get(id: string): Promise<Record | undefined> {
    return this.read(await this.documents.get(this.document(id)));
  }

  async set(id: string, record: Record): Promise<void> {
    return this.documents.set<AnyFields>(this.document(id), this.converter.write(record));
  }

  /** Leaves an existing document alone, even if another phone creates it at the same moment. */
  async createIfMissing(id: string, record: Record): Promise<void> {
    // A transaction needs the backend, but a watched document is known offline, too.
    if (await this.get(id)) return;
    const path = this.document(id);
    await this.documents.transaction(async (transaction) => {
      const { exists } = await transaction.get(path);
      if (!exists) transaction.set<AnyFields>(path, this.converter.write(record));
    });
  }

  add(record: Record): Promise<string> {
    return this.documents.add<AnyFields>(this.path, this.converter.write(record));
  }

  async update(id: string, changes: FieldChanges<Stored>): Promise<void> {
    return this.documents.update(this.document(id), changes);
  }

  async delete(id: string): Promise<void> {
    return this.documents.delete(this.document(id));
  }

  async query(query: Omit<Query<Stored>, 'collection'>): Promise<Record[]> {
    return this.readAll(await this.documents.query({ ...query, collection: this.path }));
  }

  watch(
    id: string,
    onValue: (record: Record | undefined) => void,
    onError?: (error: unknown) => void,
  ): Release {
    return this.documents.watchDocument(
      this.document(id),
      (found) => this.pass(() => this.read(found), onValue, onError),
      onError,
    );
  }

  watchQuery(
    query: Omit<Query<Stored>, 'collection'>,
    onValue: (records: Record[]) => void,
    onError?: (error: unknown) => void,
  ): Release {
    // Unchanged documents keep the same record, so that long lists only render new ones.
    const known = new WeakMap<DocumentSnapshot, Record[]>();
    return this.documents.watchQuery(
      { ...query, collection: this.path },
      (found) => this.pass(() => this.readAll(found, known), onValue, onError),
      onError,
    );
  }

  read(snapshot: DocumentSnapshot): Record | undefined {
    return snapshot.data && this.converter.read(snapshot.data, snapshot.id);
  }

  /** Skips and logs documents that can't be read, so that one of them doesn't hide the others. */
  private readAll(
    snapshots: DocumentSnapshot[],
    known = new WeakMap<DocumentSnapshot, Record[]>(),
  ): Record[] {
    return snapshots.flatMap((snapshot) => {
      const records = known.get(snapshot) ?? this.readReadable(snapshot);
      known.set(snapshot, records);
      return records;
    });
  }

  private readReadable(snapshot: DocumentSnapshot): Record[] {
    try {
      const record = this.read(snapshot);
      return record === undefined ? [] : [record];
    } catch (error) {
      console.error(`Unreadable document ${snapshot.path.join('/')}`, error);
      return [];
    }
  }

  private pass<Value>(
    read: () => Value,
    onValue: (value: Value) => void,
    onError?: (error: unknown) => void,
  ): void {
    let value: Value;
    try {
      value = read();
    } catch (error) {
      console.error(`Unreadable document in ${this.path.join('/')}`, error);
      onError?.(error);
      return;
    }
    onValue(value);
  }
}
