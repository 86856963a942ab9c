import type { Comparison, StoredMap, StoredValue, WriteMap, WriteValue } from './Documents';
import type { Timestamp } from './Timestamp';

/**
 * True for paths that were written by hand, as in tests. For all others, `Stored` has the stored field names of the
 * document's kind.
 */
export type IsAny<Type> = 0 extends 1 & Type ? true : false;
export type LeafValue = string | number | boolean | null | undefined | Timestamp | readonly unknown[];
/** True for maps whose keys are ids and not field names. */
export type IsMapById<Type> = string extends keyof Type ? true : false;

/**
 * A document that accepts only the field names of its kind, so that misspelt ones don't compile. Its values may be
 * anything.
 */
export type KnownFields<Stored> =
  IsAny<Stored> extends true ? StoredMap : { readonly [Key in keyof Stored]?: StoredValue };

/** The same for a whole document that is written. */
export type NewDocument<Stored> =
  IsAny<Stored> extends true ? WriteMap : { readonly [Key in keyof Stored]?: WriteValue };

/** The path of a field, for queries and indexes: `['meta', 'ct']`. */
export type FieldPath<Stored> =
  IsAny<Stored> extends true
    ? readonly string[]
    : {
        [Key in keyof Stored & string]: readonly [Key] | Below<Key, Exclude<Stored[Key], LeafValue>>;
      }[keyof Stored & string];
type Below<Key extends string, Inner> = [Inner] extends [never]
  ? never
  : IsMapById<Inner> extends true
    ? never
    : readonly [Key, ...FieldPath<Inner>];

/** The field's path as one text: `meta.ct`. */
export type Dotted<Path> = Path extends readonly [infer Key extends string, ...infer Rest]
  ? Rest extends readonly []
    ? Key
    : `${Key}.${Dotted<Rest>}`
  : never;

type ValueAt<Stored, Field> = Field extends keyof Stored
  ? Exclude<Stored[Field], undefined>
  : Field extends `${infer Key}.${infer Rest}`
    ? ValueAt<Exclude<Stored[Key & keyof Stored], LeafValue>, Rest>
    : never;

/** Values that a field can be compared with. */
export type Compared<Stored, Field, Is extends Comparison> = Is extends 'in'
  ? readonly ValueAt<Stored, Field>[]
  : Is extends 'array-contains'
    ? Extract<ValueAt<Stored, Field>, readonly unknown[]>[number]
    : ValueAt<Stored, Field>;
