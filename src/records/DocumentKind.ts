import type { StoredMap, WriteMap } from '../backend/Documents';

/**
 * Whose a document is: the player's after whom it is named, or after whom the outermost document above it is
 * named, or everybody's whom a field of it names: a text, a list, or a map with an entry for each.
 */
export type Owner = 'id' | 'root' | 'nobody' | { readonly field: readonly string[] };

/** All that the game and its backend know about the documents of one collection. */
export interface DocumentKind<Record> {
  /**
   * Fails for a document that it can't make sense of. Documents stay as they were stored: a field that comes later
   * is read with what its absence means.
   */
  readonly read: (data: StoredMap, id: string) => Record;
  readonly write: (record: Record) => WriteMap;
  /** Fields that queries look for or sort by, as paths of keys. */
  readonly indexes?: ReadonlyArray<readonly string[]>;
  /** Fields that one query looks for and then sorts by, falling ones with a minus: `pid -meta.ct`. */
  readonly together?: readonly string[];
  /** Decides what a player's copy of their data holds, and what goes when their account is deleted. */
  readonly owner: Owner;
  /** What stays for the others when one of its players is deleted. It may not name that player. Without this, the document goes. */
  readonly without?: (data: StoredMap, playerId: string) => StoredMap | undefined;
}

/** Names the record's type once, for both its reader and its writer. */
export const documentKind = <Record>(kind: DocumentKind<Record>): DocumentKind<Record> => kind;
