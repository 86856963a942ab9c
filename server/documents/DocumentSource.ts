import type { AnyFields, DocumentPath, Query, StoredMap } from '../../src/backend/Documents';

export interface StoredDocument<Stored = AnyFields> {
  readonly id: string;
  readonly path: DocumentPath<Stored>;
  /** Time of the last change in microseconds. Increases with every commit. */
  readonly version: number;
  readonly data: StoredMap;
}

/** Reads and writes the documents of an open transaction. All methods are synchronous. */
export interface DocumentSource {
  get(path: DocumentPath): StoredDocument | undefined;
  /** `mostText` limits the characters that the query may read. */
  query(query: Query, mostText?: number): StoredDocument[];
  /**
   * Like `query`, but without locking what it reads and without the open transaction's own writes. So many can look at
   * the same documents at once. Afterwards `get` those that have to be as found.
   */
  peek(query: Query): StoredDocument[];
  /**
   * Returns all documents that belong to the player, in a stable order. With `most` it returns at most so many, and
   * fewer if they are large.
   */
  ownedBy(playerId: string, most?: number, after?: DocumentPath): StoredDocument[];
  /** Returns the first documents in all collections below another document. */
  below(path: DocumentPath, most?: number): StoredDocument[];
  put(path: DocumentPath, version: number, before: StoredMap | undefined, after: StoredMap | undefined): void;
}
