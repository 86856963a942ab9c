import type { StoredMap, WriteMap } from '../backend/Documents';
import type { Dotted, FieldPath } from '../backend/FieldPath';
import type { FieldTable, RecordOf, Shape, StoredOf } from './shape';

/**
 * Whose a document is: the player's after whom it is named, or after whom the outermost document above it is
 * named, or everybody's whom a field of it names: a text, a list, or a map with an entry for each.
 */
export type Owner<Path = readonly string[]> = 'id' | 'root' | 'nobody' | { readonly field: Path };

export interface IndexesAndOwner<Path = readonly string[], Together = string> {
  /** Fields that queries filter or sort by, as paths of keys. */
  readonly indexes?: readonly Path[];
  /** For queries that filter by one field and sort by another; a minus means descending: `pid -meta.ct`. */
  readonly compositeIndexes?: readonly Together[];
  /** Decides what a player's copy of their data holds, and what goes when their account is deleted. */
  readonly owner: Owner<Path>;
  /**
   * Returns the document without the data of a player whose account is deleted; undefined deletes the document.
   * Kinds without this function always delete it.
   */
  readonly withoutPlayer?: (data: StoredMap, playerId: string) => StoredMap | undefined;
}

/** All that the game and its backend know about the documents of one collection. */
export interface DocumentKind<Record, Stored> extends IndexesAndOwner {
  /**
   * Fails for a document that it can't make sense of. Documents stay as they were stored: a field that comes later
   * is read with what its absence means.
   */
  readonly read: (data: StoredMap, id: string) => Record;
  readonly write: (record: Record) => WriteMap;
  /** The tables that a player's write has to match, one of them. */
  readonly variants: readonly FieldTable[];
  /** Exists for the compiler only. */
  readonly storedType?: () => Stored;
}

type Together<Path> = `${Dotted<Path>} ${'-' | ''}${Dotted<Path>}`;

/** The fields of all variants. Those that some variants lack may be missing. */
type OfAnyVariant<Stored> = {
  [Key in Stored extends unknown ? keyof Stored : never]: Stored extends unknown
    ? Key extends keyof Stored
      ? Stored[Key]
      : undefined
    : never;
};

/** Describes a kind by its table. Where documents come in several variants, `shape` has the fields that all share. */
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
