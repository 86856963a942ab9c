import type { Comparison, StoredMap, StoredValue } from './Documents';
import type { Timestamp } from './Timestamp';

/**
 * True for paths that were made by hand, as in tests. Everywhere else `Stored` is what the documents of one kind hold,
 * by their stored names, and the compiler knows these.
 */
export type IsAny<Type> = 0 extends 1 & Type ? true : false;
export type LeafValue = string | number | boolean | null | undefined | Timestamp | readonly unknown[];
/** Maps with an entry for each id have no names of their own. */
export type IsMapById<Type> = string extends keyof Type ? true : false;

/** A document with the field names of its kind, so that a misspelt one doesn't compile. Its values may be anything. */
export type KnownFields<Stored> =
  IsAny<Stored> extends true ? StoredMap : { readonly [Key in keyof Stored]?: StoredValue };

/** A field of the documents, for queries and indexes: `['meta', 'ct']`. */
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

/** The same in one text: `meta.ct`. */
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

/** What a field can be compared with. */
export type Compared<Stored, Field, Is extends Comparison> = Is extends 'in'
  ? readonly ValueAt<Stored, Field>[]
  : Is extends 'array-contains'
    ? Extract<ValueAt<Stored, Field>, readonly unknown[]>[number]
    : ValueAt<Stored, Field>;
