import { serverTime, type WriteMap, type WriteValue } from '../backend/Documents';
import type { Timestamp } from '../backend/Timestamp';
import {
  asFields,
  type Fields,
  isMissing,
  readBoolean,
  readInteger,
  readIntegers,
  readList,
  readMap,
  readText,
  readTexts,
} from './fields';
import { readTime } from './readTime';
import { decodeStoredEnum, type StoredForms } from './storedEnum';
import { isoText, parseTimestamp, timeFromIsoText } from './times';

/**
 * Reads and writes one field of a record. Reading throws if the value is invalid. `Stored` is the type in the
 * document; it includes undefined if the field may be missing there.
 */
export interface Field<Value, Stored = Value> {
  read(fields: Fields, key: string): Value;
  /** Returns undefined to leave the field out. */
  write(value: Value): WriteValue | undefined;
  /**
   * Longest text, list or map that the game writes; `defaultMaxLength` if not set. The backend refuses longer ones
   * from players. Reading ignores it, so that stored documents stay readable.
   */
  readonly maxLength?: number;
  /** Type of the items of a list or map, for the backend's check. */
  readonly itemField?: Field<unknown>;
  /** For the backend's check, if `read` would take too long. */
  readonly isReadable?: (value: string) => boolean;
  /** Pattern of the keys that a map may have, if they aren't ids. */
  readonly keyPattern?: RegExp;
  /**
   * For times: milliseconds by which one may be ahead. The backend corrects later ones from players, whose clock may be
   * wrong, since they would stay on top of other players' lists.
   */
  readonly maxAhead?: number;
  /** Fields of a nested record, for the backend's check. */
  readonly fields?: FieldTable;
  /** Only for the compiler; never set. */
  readonly storedType?: () => Stored;
}

/** Long enough for ids, names, and lists of them. */
export const defaultMaxLength = 100;

interface OptionalField<Value, Stored> extends Field<Value | undefined, Stored | undefined> {
  readonly isOptional: true;
}

/** `key` is the field's name in the document, if it differs from the record's. */
type NamedField = Field<unknown> & { readonly key?: string };
export type FieldTable = Readonly<Record<string, NamedField>>;

/** A field whose name isn't set yet: `storedAs` comes last, or a wrapper around it would lose the name. */
type Unnamed<Of> = Of & { readonly key?: never };

/** Reads a record with these fields from a document, and writes it. */
export interface Shape<Table extends FieldTable> {
  read(data: unknown): RecordOf<Shape<Table>>;
  write(record: RecordOf<Shape<Table>>): WriteMap;
  readonly fields: Table;
}

type Flat<Type> = { [Key in keyof Type]: Type[Key] };
type ValueOf<Of> = Of extends Field<infer Value, infer _> ? Value : never;

/** Type of the record that a shape reads: `type Group = RecordOf<typeof groupShape>`. */
export type RecordOf<Of> =
  Of extends Shape<infer Table>
    ? Flat<
        {
          readonly [Name in keyof Table as Table[Name] extends { isOptional: true } ? never : Name]: ValueOf<
            Table[Name]
          >;
        } & {
          readonly [Name in keyof Table as Table[Name] extends { isOptional: true } ? Name : never]?: ValueOf<
            Table[Name]
          >;
        }
      >
    : never;

/** Type of a shape's document, with the stored field names. For queries, changes and rules. */
export type StoredOf<Of> = Of extends { readonly fields: infer Table } ? StoredIn<Table> : never;
type StoredIn<Table> = {
  [Name in keyof Table & string as Table[Name] extends { readonly key: infer Key extends string }
    ? Key
    : Name]: Table[Name] extends { readonly storedType?: () => infer Stored } ? Stored : never;
};

/** Describes a record by its fields, in the order in which documents store them. */
export function shape<const Table extends FieldTable>(fields: Table): Shape<Table> {
  const entries = Object.entries(fields).map(([name, field]) => {
    const { key = name, read, write } = field as NamedField;
    return { name, key, read, write };
  });
  return {
    fields,
    read(data) {
      const found = asFields(data);
      const record: Record<string, unknown> = {};
      for (const { name, key, read } of entries) record[name] = read(found, key);
      return record as RecordOf<Shape<Table>>;
    },
    write(record) {
      const values = record as Readonly<Record<string, unknown>>;
      const written: WriteMap = {};
      for (const { name, key, write } of entries) {
        const value = write(values[name]);
        if (value !== undefined) written[key] = value;
      }
      return written;
    },
  };
}

export const text: Field<string> = { read: readText, write: (value) => value };
export const integer: Field<number> = { read: readInteger, write: (value) => value };
export const boolean: Field<boolean> = { read: readBoolean, write: (value) => value };

export const integers: Field<readonly number[]> = {
  read: readIntegers,
  write: (values) => [...values],
  itemField: integer,
};

/** A list of texts without duplicates, in their original order. */
export const texts: Field<readonly string[]> = {
  read: (fields, key) => [...new Set(readTexts(fields, key))],
  write: (values) => [...new Set(values)],
  itemField: text,
};

/** A time that the app sets. */
export const time: Field<Timestamp> = { read: readTime, write: (value) => value, maxAhead: 0 };

/** A time that the backend sets whenever the record is written. Unreadable ones count as now. */
export const timeOfWrite: Field<Timestamp> = {
  read: (fields, key) => parseTimestamp(fields[key]),
  write: () => serverTime(),
  maxAhead: 0,
};

/** A time that is stored as ISO 8601 text. */
export const isoTime: Field<Timestamp, string> = {
  read(fields, key) {
    const found = timeFromIsoText(readText(fields, key));
    if (found) return found;
    throw new TypeError(`"${key}" must be a date`);
  },
  write: isoText,
};

/** One of a fixed set of values. */
export function oneOf<const Forms extends StoredForms<string>>(
  forms: Forms,
): Forms extends readonly (infer Value extends string)[]
  ? Field<Value>
  : Field<keyof Forms & string, Forms[keyof Forms]> {
  const stored = Array.isArray(forms) ? undefined : (forms as Readonly<Record<string, string | number>>);
  const field: Field<string, unknown> = {
    read: (fields, key) => decodeStoredEnum(forms as StoredForms<string>, fields[key]),
    write: (value) => stored?.[value] ?? value,
  };
  return field as never;
}

/** A map with one value for each id, or for each key that matches the pattern. */
export function mapOf<Value, Stored>(
  field: Unnamed<Field<Value, Stored>>,
  keyPattern?: RegExp,
): Field<Readonly<Record<string, Value>>, Readonly<Record<string, Stored>>> {
  return {
    read(fields, key) {
      const map = readMap(fields, key);
      const ids = Object.keys(map);
      const wrong = keyPattern && ids.find((id) => !keyPattern.test(id));
      if (wrong !== undefined) throw new TypeError(`"${key}" can't hold "${wrong}"`);
      return Object.fromEntries(ids.map((id) => [id, field.read(map, id)]));
    },
    write: (values) =>
      Object.fromEntries(Object.entries(values).map(([id, value]) => [id, field.write(value)!])),
    itemField: field as Field<unknown>,
    keyPattern,
  };
}

/** A record within a record. */
export function nested<Table extends FieldTable>(
  of: Shape<Table>,
): Field<RecordOf<Shape<Table>>, StoredOf<Shape<Table>>> {
  return { read: (fields, key) => of.read(readMap(fields, key)), write: of.write, fields: of.fields };
}

export function listOf<Table extends FieldTable>(
  of: Shape<Table>,
): Field<readonly RecordOf<Shape<Table>>[], readonly StoredOf<Shape<Table>>[]> {
  return {
    read: (fields, key) => readList(fields, key).map(of.read),
    write: (values) => values.map(of.write),
    itemField: nested(of) as Field<unknown>,
  };
}

/** A field that is undefined in the record and null in the document. */
export function nullable<Value, Stored>(
  field: Unnamed<Field<Value, Stored>>,
): Field<Value | undefined, Stored | null | undefined> {
  return {
    ...(field as Field<unknown>),
    read: (fields, key) => (isMissing(fields[key]) ? undefined : field.read(fields, key)),
    write: (value) => (value === undefined ? null : field.write(value)),
  } as Field<Value | undefined, Stored | null | undefined>;
}

/** A field that the record may lack. The document then lacks it, too, or has null if `absent` says so. */
export function optional<Value, Stored>(field: Unnamed<Field<Value, Stored>>): OptionalField<Value, Stored>;
export function optional<Value, Stored>(
  field: Unnamed<Field<Value, Stored>>,
  absent: null,
): OptionalField<Value, Stored | null>;
export function optional<Value, Stored>(field: Field<Value, Stored>, absent?: null): object {
  const write = (value: Value | undefined) => (value === undefined ? absent : field.write(value));
  return { ...nullable(field), write, isOptional: true };
}

/** A field that is undefined until the record is finished. Writing an unfinished record fails with `problem`. */
export const onceFinished = <Value, Stored>(problem: string, field: Unnamed<Field<Value, Stored>>) => ({
  ...optional(field),
  read: field.read,
  write(value: Value | undefined) {
    if (value !== undefined) return field.write(value);
    throw new TypeError(problem);
  },
});

/** A field that is read from older documents, but never written. */
export const legacy = <Value, Stored>(
  field: Unnamed<Field<Value, Stored>>,
): OptionalField<Value, Stored> => ({
  ...maxLength(0, optional(field)),
  write: () => undefined,
});

/** A field that is read as `fallback` if the document lacks it, as older documents do. */
export function withDefault<Value, Stored>(
  field: Unnamed<Field<Value, Stored>>,
  fallback: Value,
): Field<Value, Stored | undefined> {
  return {
    ...(field as Field<Value, Stored | undefined>),
    read: (fields, key) => (isMissing(fields[key]) ? fallback : field.read(fields, key)),
  };
}

/** Sets the field's name in the document. Must be the outermost call: `storedAs('gid', nullable(text))`. */
export const storedAs = <const Key extends string, Of>(key: Key, field: Of): Of & { readonly key: Key } => ({
  ...field,
  key,
});

/** Sets a limit other than `defaultMaxLength` for a text, list or map. */
export const maxLength = <Of>(limit: number, field: Of): Of => ({ ...field, maxLength: limit });
