import type { Release } from '../state/Disposer';
import type { FieldChanges } from './FieldChanges';
import type { FieldPath } from './FieldPath';
import type { Timestamp } from './Timestamp';

/** What a document can hold. */
export type StoredValue = string | number | boolean | null | Timestamp | StoredValue[] | StoredMap;
export interface StoredMap {
  [key: string]: StoredValue;
}

/** A value that the server works out when the write is carried out. */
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

/** Tells the compiler what the documents at a path hold; nothing is there when the program runs. */
interface Holds<Stored> {
  readonly holds?: () => Stored;
}
/**
 * Stands where a path doesn't come from `documentPath` or `collectionPath`, as in tests: then no field name is checked.
 */
// biome-ignore lint/suspicious/noExplicitAny: that is what it means
export type AnyFields = any;

/** Segments of a collection: odd in number, e.g. ['games_v1', gameId, 'chat']. */
export type CollectionPath<Stored = AnyFields> = readonly string[] & Holds<Stored>;
/** Segments of a document: even in number, e.g. ['users', playerId]. */
export type DocumentPath<Stored = AnyFields> = readonly string[] & Holds<Stored>;

/** A change of one field. The path is a list of keys, so ids with dots are safe. */
export type FieldChange = readonly [path: readonly string[], value: WriteValue];

export interface DocumentSnapshot {
  readonly id: string;
  readonly path: DocumentPath;
  readonly exists: boolean;
  /** Undefined when the document does not exist, which is not a failure. */
  readonly data: StoredMap | undefined;
}

export type Comparison = '==' | '!=' | '<' | '<=' | '>' | '>=' | 'in' | 'array-contains';

export interface Filter<Stored = AnyFields> {
  readonly field: FieldPath<Stored>;
  readonly is: Comparison;
  readonly value: StoredValue;
}

/** Filters combine by AND; a document that lacks a filtered or ordering field never matches. */
export interface Query<Stored = AnyFields> {
  readonly collection: CollectionPath<Stored>;
  readonly where?: readonly Filter<NoInfer<Stored>>[];
  /** Only documents with these ids. */
  readonly ids?: readonly string[];
  /** Without an order: by document id. */
  readonly orderBy?: ReadonlyArray<{
    readonly field: FieldPath<NoInfer<Stored>>;
    readonly descending?: boolean;
  }>;
  readonly limit?: number;
  /** Values of the ordering fields. */
  readonly startAfter?: readonly StoredValue[];
  readonly endBefore?: readonly StoredValue[];
}

/** Writes that happen together or not at all, in order. */
export interface WriteBatch {
  set(path: DocumentPath, data: WriteMap): this;
  /** Fails the whole batch when the document is missing. */
  update<Stored = AnyFields>(path: DocumentPath<Stored>, changes: FieldChanges<NoInfer<Stored>>): this;
  delete(path: DocumentPath): this;
}

/** Reads first, then writes. */
export interface Transaction extends WriteBatch {
  get(path: DocumentPath): Promise<DocumentSnapshot>;
}

export interface TransactionOptions {
  readonly attempts?: number;
  /**
   * Takes it back: it fails, unless the backend has carried it out already. Where only the backend can tell, the
   * promise waits for that, however long the line is away.
   */
  readonly signal?: AbortSignal;
}

export interface Documents {
  newId(): string;
  get(path: DocumentPath): Promise<DocumentSnapshot>;
  /** Replaces the whole document; creates it when missing. */
  set(path: DocumentPath, data: WriteMap): Promise<void>;
  /** Changes only the named fields, creating maps on the way; fails when the document is missing. */
  update<Stored = AnyFields>(
    path: DocumentPath<Stored>,
    changes: FieldChanges<NoInfer<Stored>>,
  ): Promise<void>;
  /** Adds a document under a new id and answers that id. */
  add(collection: CollectionPath, data: WriteMap): Promise<string>;
  /** Succeeds when the document is missing; sub-collections stay. */
  delete(path: DocumentPath): Promise<void>;
  query<Stored = AnyFields>(query: Query<Stored>): Promise<DocumentSnapshot[]>;

  /**
   * The first value always comes, for a missing document too; then one value per change.
   * A snapshot of one's own write arrives before that write's promise resolves.
   * When the connection drops the watch stays and catches up by itself. `onError` means refused: the watch is over.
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
   * Resolves when the player's own writes to the document, an earlier run's too, have been answered; undefined
   * when none is on its way.
   */
  pendingWrites(path: DocumentPath): Promise<void> | undefined;
  /** Runs again when something that it read was changed meanwhile; answers what `run` answered. */
  transaction<Answer>(
    run: (transaction: Transaction) => Promise<Answer>,
    options?: TransactionOptions,
  ): Promise<Answer>;
}
