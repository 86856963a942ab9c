import type { AnyFields, StoredMap, WriteMap } from '../backend/Documents';
import type { Dotted, FieldPath } from '../backend/FieldPath';
import type { FieldTable, RecordOf, Shape, StoredOf } from './shape';

/**
 * Whose a document is: the player's after whom it is named, or after whom the outermost document above it is
 * named, or everybody's whom a field of it names: a text, a list, or a map with an entry for each.
 */
export type Owner<Path = readonly string[]> = 'id' | 'root' | 'nobody' | { readonly field: Path };

/** Fields by which documents are found and whose they are. */
interface Finding<Path = readonly string[], Together = string> {
  /** Fields that queries look for or sort by, as paths of keys. */
  readonly indexes?: readonly Path[];
  /** Fields that one query looks for and then sorts by, falling ones with a minus: `pid -meta.ct`. */
  readonly together?: readonly Together[];
  /** Decides what a player's copy of their data holds, and what goes when their account is deleted. */
  readonly owner: Owner<Path>;
  /** What stays for the others when one of its players is deleted. It may not name that player. Without this, the document goes. */
  readonly without?: (data: StoredMap, playerId: string) => StoredMap | undefined;
}

/** All that the game and its backend know about the documents of one collection. */
export interface DocumentKind<Record, Stored = AnyFields> extends Finding {
  /**
   * Fails for a document that it can't make sense of. Documents stay as they were stored: a field that comes later
   * is read with what its absence means.
   */
  readonly read: (data: StoredMap, id: string) => Record;
  readonly write: (record: Record) => WriteMap;
  /** The forms in which players write such a document. Nothing else gets in. */
  readonly forms?: readonly FieldTable[];
  /** For the compiler alone. */
  readonly holds?: () => Stored;
}

type Together<Path> = `${Dotted<Path>} ${'-' | ''}${Dotted<Path>}`;

/** All that one of several forms may hold; what not each of them has may be missing. */
type InAnyForm<Stored> = {
  [Key in Stored extends unknown ? keyof Stored : never]: Stored extends unknown
    ? Key extends keyof Stored
      ? Stored[Key]
      : undefined
    : never;
};

/** A kind by its table. Where documents are written in several forms, `shape` has what all of them share. */
export function documentKind<
  Table extends FieldTable,
  const Forms extends readonly Pick<Shape<FieldTable>, 'fields'>[] = readonly [Shape<Table>],
  Stored = InAnyForm<StoredOf<Forms[number]>>,
>(
  shape: Shape<Table>,
  options: { readonly forms?: Forms } & Finding<
    FieldPath<NoInfer<Stored>>,
    Together<FieldPath<NoInfer<Stored>>>
  >,
): DocumentKind<RecordOf<Shape<Table>>, Stored> {
  const { forms = [shape], ...finding } = options;
  const { read, write } = shape;
  return { read, write, forms: forms.map(({ fields }) => fields), ...(finding as Finding) };
}

/** A kind that has no table yet: nobody checks its names, nor what players write. */
export const kindByHand = <Record>(kind: DocumentKind<Record>): DocumentKind<Record> => kind;
