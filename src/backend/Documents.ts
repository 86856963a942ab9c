import type { Release } from '../state/Disposer';
import type { FieldChanges } from './FieldChanges';
import type { FieldPath, NewDocument } from './FieldPath';
import type { Timestamp } from './Timestamp';

/** Values that a document can contain. */
export type StoredValue = string | number | boolean | null | Timestamp | StoredValue[] | StoredMap;
export interface StoredMap {
  [key: string]: StoredValue;
}

/** A value that the server computes when it stores the write. */
export type WriteMarker =
  | { readonly marker: 'serverTime' }
  | { readonly marker: 'increment'; readonly by: number }
  | { readonly marker: 'arrayUnion'; readonly values: StoredValue[] }
  | { readonly marker: 'arrayRemove'; readonly values: StoredValue[] }
  | { readonly marker: 'deleteField' };

export type WriteValue = StoredValue | WriteMarker | WriteValue[] | WriteMap;
export interface WriteMap {
  [key: string]: WriteValue;
}

export const serverTime = () => ({ marker: 'serverTime' }) as const;
export const increment = (by: number) => ({ marker: 'increment', by }) as const;
export const arrayUnion = <Item extends StoredValue>(...values: Item[]) =>
  ({ marker: 'arrayUnion', values }) as const;
export const arrayRemove = <Item extends StoredValue>(...values: Item[]) =>
  ({ marker: 'arrayRemove', values }) as const;
export const deleteField = () => ({ marker: 'deleteField' }) as const;

/** Carries the type of the documents at a path. Exists only for the compiler. */
interface Holds<Stored> {
  readonly holds?: () => Stored;
}
/**
 * The type for paths that weren't built with `documentPath` or `collectionPath`, e.g. in tests. Their field names
 * aren't checked.
 */
// biome-ignore lint/suspicious/noExplicitAny: that is what it means
export type AnyFields = any;

/** Segments of a collection's path, an odd number, e.g. ['games_v1', gameId, 'chat']. */
export type CollectionPath<Stored = AnyFields> = readonly string[] & Holds<Stored>;
/** Segments of a document's path, an even number, e.g. ['users', playerId]. */
export type DocumentPath<Stored = AnyFields> = readonly string[] & Holds<Stored>;

/** A change of one field. The path is a list of keys, so keys may contain dots. */
export type FieldChange = readonly [path: readonly string[], value: WriteValue];

export interface DocumentSnapshot {
  readonly id: string;
  readonly path: DocumentPath;
  readonly exists: boolean;
  /** Undefined if the document doesn't exist, which is not an error. */
  readonly data: StoredMap | undefined;
}

export type Comparison = '==' | '!=' | '<' | '<=' | '>' | '>=' | 'in' | 'array-contains';

export interface Filter<Stored = AnyFields> {
  readonly field: FieldPath<Stored>;
  readonly is: Comparison;
  readonly value: StoredValue;
}

/** Filters are combined with AND. Documents without a filtered or ordering field never match. */
export interface Query<Stored = AnyFields> {
  readonly collection: CollectionPath<Stored>;
  readonly where?: readonly Filter<NoInfer<Stored>>[];
  /** Only documents with these ids. */
  readonly ids?: readonly string[];
  /** By document id if missing. */
  readonly orderBy?: ReadonlyArray<{
    readonly field: FieldPath<NoInfer<Stored>>;
    readonly descending?: boolean;
  }>;
  readonly limit?: number;
  /** Values of the ordering fields. */
  readonly startAfter?: readonly StoredValue[];
  readonly endBefore?: readonly StoredValue[];
}

/** Writes that are stored in order, all or none. */
export interface WriteBatch {
  set<Stored = AnyFields>(path: DocumentPath<Stored>, data: NewDocument<NoInfer<Stored>>): this;
  /** The whole batch fails if the document is missing. */
  update<Stored = AnyFields>(path: DocumentPath<Stored>, changes: FieldChanges<NoInfer<Stored>>): this;
  delete(path: DocumentPath): this;
}

/** All reads must come before the first write. */
export interface Transaction extends WriteBatch {
  get(path: DocumentPath): Promise<DocumentSnapshot>;
}

export interface TransactionOptions {
  readonly attempts?: number;
  /**
   * Aborts the transaction, unless the backend has stored it already. If only the backend can tell, the promise waits
   * for its response, even through a long outage.
   */
  readonly signal?: AbortSignal;
  /**
   * Milliseconds after which its writes are aborted in the same way. They wait longer if long messages hold up the
   * response.
   */
  readonly timeout?: number;
  /**
   * True if the phone has saved the cause of the writes, and makes them again when the game was closed before they were
   * stored. Otherwise the phone saves the writes themselves.
   */
  readonly isRepeated?: boolean;
}

export interface Documents {
  newId(): string;
  get(path: DocumentPath): Promise<DocumentSnapshot>;
  /** Creates the document or replaces all of it. */
  set<Stored = AnyFields>(path: DocumentPath<Stored>, data: NewDocument<NoInfer<Stored>>): Promise<void>;
  /** Changes only the named fields and creates missing maps. Fails if the document is missing. */
  update<Stored = AnyFields>(
    path: DocumentPath<Stored>,
    changes: FieldChanges<NoInfer<Stored>>,
  ): Promise<void>;
  /** Adds a document under a new id and returns that id. */
  add<Stored = AnyFields>(
    collection: CollectionPath<Stored>,
    data: NewDocument<NoInfer<Stored>>,
  ): Promise<string>;
  /** Succeeds even if the document is missing. Subcollections stay. */
  delete(path: DocumentPath): Promise<void>;
  query<Stored = AnyFields>(query: Query<Stored>): Promise<DocumentSnapshot[]>;

  /**
   * Emits a first value, even for a missing document, and then one for each change. The player's own write is emitted
   * before that write's promise resolves. When the connection is lost, the watch stays and catches up by itself.
   * `onError` means that reading was refused, and ends the watch.
   */
  watchDocument(
    path: DocumentPath,
    onValue: (document: DocumentSnapshot) => void,
    onError?: (error: unknown) => void,
  ): Release;
  watchQuery<Stored = AnyFields>(
    query: Query<Stored>,
    onValue: (documents: DocumentSnapshot[]) => void,
    onError?: (error: unknown) => void,
  ): Release;

  batch(): WriteBatch & { commit(): Promise<void> };
  /**
   * Resolves when all pending writes of the player to the document have been answered, including those of an earlier
   * run of the game. Undefined if there are none.
   */
  pendingWrites(path: DocumentPath): Promise<void> | undefined;
  /** Runs `run` again if a document that it has read was changed in the meantime. Returns its result. */
  transaction<Answer>(
    run: (transaction: Transaction) => Promise<Answer>,
    options?: TransactionOptions,
  ): Promise<Answer>;
}
