import type { StoredMap, WriteMap } from '../backend/Documents';
import type { Dotted, FieldPath } from '../backend/FieldPath';
import type { FieldTable, RecordOf, Shape, StoredOf } from './shape';

/**
 * The player to whom a document belongs. 'id': its own id is the player's. 'root': the id of the outermost document
 * above it is. `field`: it belongs to every player in that field, which may be a text, a list, or a map by player id.
 */
export type Owner<Path = readonly string[]> = 'id' | 'root' | 'nobody' | { readonly field: Path };

export interface IndexesAndOwner<Path = readonly string[], Together = string> {
  /** Fields that queries filter or sort by, as paths of keys. */
  readonly indexes?: readonly Path[];
  /** Indexes for queries that filter by one field and sort by another. A minus means descending: `pid -meta.ct`. */
  readonly compositeIndexes?: readonly Together[];
  /**
   * Documents are deleted this many days after the time in an indexed field. Without it they stay, so anything that is
   * created again and again, and isn't a player's own, needs one. Only for outermost collections.
   */
  readonly expires?: { readonly field: Path; readonly days: number };
  /** Decides which documents are in a player's copy of their data, and which are deleted with their account. */
  readonly owner: Owner<Path>;
  /**
   * Returns the document without the data of a player whose account is deleted, or undefined to delete it. Without
   * this function the document is always deleted.
   */
  readonly withoutPlayer?: (data: StoredMap, playerId: string) => StoredMap | undefined;
}

/** Describes the documents of one collection, for the game and its backend. */
export interface DocumentKind<Record, Stored> extends IndexesAndOwner {
  /**
   * Fails if the document is invalid. Stored documents are never converted, so a field that was added later needs a
   * default for older ones.
   */
  readonly read: (data: StoredMap, id: string) => Record;
  readonly write: (record: Record) => WriteMap;
  /** A player's write has to match one of these tables. */
  readonly variants: readonly FieldTable[];
  /** Only for the compiler; never set. */
  readonly storedType?: () => Stored;
}

type Together<Path> = `${Dotted<Path>} ${'-' | ''}${Dotted<Path>}`;

/** The fields of all variants. Those that some variants lack may be undefined. */
type OfAnyVariant<Stored> = {
  [Key in Stored extends unknown ? keyof Stored : never]: Stored extends unknown
    ? Key extends keyof Stored
      ? Stored[Key]
      : undefined
    : never;
};

/**
 * Describes a kind of document by its table of fields. If documents come in several variants, `shape` has the fields
 * that all of them share.
 */
export function documentKind<
  Table extends FieldTable,
  const Variants extends readonly Pick<Shape<FieldTable>, 'fields'>[] = readonly [Shape<Table>],
  Stored = OfAnyVariant<StoredOf<Variants[number]>>,
>(
  shape: Shape<Table>,
  options: { readonly variants?: Variants } & IndexesAndOwner<
    FieldPath<NoInfer<Stored>>,
    Together<FieldPath<NoInfer<Stored>>>
  >,
): DocumentKind<RecordOf<Shape<Table>>, Stored> {
  const { variants = [shape], ...finding } = options;
  const { read, write } = shape;
  return { read, write, variants: variants.map(({ fields }) => fields), ...(finding as IndexesAndOwner) };
}
