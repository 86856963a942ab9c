import { serverTime, type WriteMap, type WriteValue } from '../backend/Documents';
import type { Timestamp } from '../backend/Timestamp';
import {
  asFields,
  type Fields,
  isMissing,
  readInteger,
  readIntegers,
  readList,
  readMap,
  readText,
  readTexts,
  readTruth,
} from './fields';
import { readTime } from './readTime';
import { decodeStoredEnum, type StoredForms } from './storedEnum';
import { parseTimestamp } from './times';

/** How one field of a record is read and written. Reading fails when a document holds something else. */
export interface Field<Value> {
  read(fields: Fields, key: string): Value;
  write(value: Value): WriteValue;
  /** The document's name for it, where that differs from the record's. */
  readonly key?: string;
}

type FieldTable = Readonly<Record<string, Field<unknown>>>;

/** A record with these fields, read from a document and written to one. */
export interface Shape<Table extends FieldTable> {
  read(data: unknown): RecordOf<Shape<Table>>;
  write(record: RecordOf<Shape<Table>>): WriteMap;
  readonly fields: Table;
}

/** The record that a shape reads: `type Group = RecordOf<typeof groupShape>`. */
export type RecordOf<Of> =
  Of extends Shape<infer Table>
    ? { readonly [Name in keyof Table]: Table[Name] extends Field<infer Value> ? Value : never }
    : never;

/** Each field is named once, in the order in which documents hold it. */
export function shape<const Table extends FieldTable>(fields: Table): Shape<Table> {
  const entries = Object.entries(fields).map(([name, field]) => {
    const { key = name, read, write } = field as Field<unknown>;
    return { name, key, read, write };
  });
  return {
    fields,
    read(data) {
      const found = asFields(data);
      return Object.fromEntries(entries.map(({ name, key, read }) => [name, read(found, key)])) as RecordOf<
        Shape<Table>
      >;
    },
    write(record) {
      const values = record as Readonly<Record<string, unknown>>;
      return Object.fromEntries(entries.map(({ name, key, write }) => [key, write(values[name])]));
    },
  };
}

export const text: Field<string> = { read: readText, write: (value) => value };
export const integer: Field<number> = { read: readInteger, write: (value) => value };
export const integers: Field<readonly number[]> = { read: readIntegers, write: (values) => [...values] };
export const truth: Field<boolean> = { read: readTruth, write: (value) => value };

/** Texts without repeats, in the order in which they came. */
export const texts: Field<readonly string[]> = {
  read: (fields, key) => [...new Set(readTexts(fields, key))],
  write: (values) => [...new Set(values)],
};

/** A time that the app sets. */
export const time: Field<Timestamp> = { read: readTime, write: (value) => value };

/** A time that the server sets, at every write of the whole record; unreadable ones count as now. */
export const timeOfWrite: Field<Timestamp> = {
  read: (fields, key) => parseTimestamp(fields[key]),
  write: () => serverTime(),
};

/** A value of a closed set. */
export function oneOf<Value extends string>(forms: StoredForms<Value>): Field<Value> {
  const stored = Array.isArray(forms) ? undefined : (forms as Readonly<Record<Value, string | number>>);
  return {
    read: (fields, key) => decodeStoredEnum(forms, fields[key]),
    write: (value) => stored?.[value] ?? value,
  };
}

/** One value for each id. */
export function mapOf<Value>(field: Field<Value>): Field<Readonly<Record<string, Value>>> {
  return {
    read(fields, key) {
      const map = readMap(fields, key);
      return Object.fromEntries(Object.keys(map).map((id) => [id, field.read(map, id)]));
    },
    write: (values) =>
      Object.fromEntries(Object.entries(values).map(([id, value]) => [id, field.write(value)])),
  };
}

/** A record within the record. */
export function part<Table extends FieldTable>(of: Shape<Table>): Field<RecordOf<Shape<Table>>> {
  return { read: (fields, key) => of.read(readMap(fields, key)), write: of.write };
}

export function listOf<Table extends FieldTable>(of: Shape<Table>): Field<readonly RecordOf<Shape<Table>>[]> {
  return {
    read: (fields, key) => readList(fields, key).map(of.read),
    write: (values) => values.map(of.write),
  };
}

/** May be missing; written as null then. */
export function maybe<Value>({ read, write, key: name }: Field<Value>): Field<Value | undefined> {
  return {
    read: (fields, key) => (isMissing(fields[key]) ? undefined : read(fields, key)),
    write: (value) => (value === undefined ? null : write(value)),
    ...(name && { key: name }),
  };
}

/** What older documents lack, or what is written only when it matters. */
export function orElse<Value>({ read, write, key: name }: Field<Value>, fallback: Value): Field<Value> {
  return {
    read: (fields, key) => (isMissing(fields[key]) ? fallback : read(fields, key)),
    write,
    ...(name && { key: name }),
  };
}

export const storedAs = <Value>(key: string, field: Field<Value>): Field<Value> => ({ ...field, key });
