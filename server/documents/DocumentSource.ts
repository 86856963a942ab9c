import type { AnyFields, DocumentPath, Query, StoredMap } from '../../src/backend/Documents';

export interface StoredDocument<Stored = AnyFields> {
  readonly id: string;
  readonly path: DocumentPath<Stored>;
  /** Time of its last change in microseconds; grows with every commit. */
  readonly version: number;
  readonly data: StoredMap;
}

/** Where an open transaction finds documents, and leaves what it writes. Nothing here waits. */
export interface DocumentSource {
  /** How much text was read and written so far; only where others wait meanwhile. */
  readonly worked?: number;
  get(path: DocumentPath): StoredDocument | undefined;
  /** `maxText` bounds how much is read for it. */
  query(query: Query, mostText?: number): StoredDocument[];
  /** What is the player's by the table of collections, in an order of its own. */
  ownedBy(playerId: string, most?: number, after?: DocumentPath): StoredDocument[];
  /** The documents in all collections below the document. */
  below(path: DocumentPath, most?: number): StoredDocument[];
  put(path: DocumentPath, version: number, before: StoredMap | undefined, after: StoredMap | undefined): void;
}
