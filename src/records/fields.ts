/**
 * Functions that read single fields. Each throws if a required field is missing or has the wrong type, so that the
 * whole record fails.
 */
export type Fields = Readonly<Record<string, unknown>>;

export const isMissing = (value: unknown): value is null | undefined => value === undefined || value === null;

function wrong(key: string, expected: string): TypeError {
  return new TypeError(`"${key}" must be ${expected}`);
}

export function asFields(value: unknown, key = 'record'): Fields {
  if (typeof value !== 'object' || value === null || Array.isArray(value)) throw wrong(key, 'a map');
  return value as Fields;
}

export function readText(fields: Fields, key: string): string {
  const value = fields[key];
  if (typeof value !== 'string') throw wrong(key, 'a text');
  return value;
}

export function readInteger(fields: Fields, key: string): number {
  const value = fields[key];
  if (!Number.isInteger(value)) throw wrong(key, 'an integer');
  return value as number;
}

export function readNumber(fields: Fields, key: string): number {
  const value = fields[key];
  if (typeof value !== 'number' || !Number.isFinite(value)) throw wrong(key, 'a number');
  return value;
}

export function readBoolean(fields: Fields, key: string): boolean {
  const value = fields[key];
  if (typeof value !== 'boolean') throw wrong(key, 'true or false');
  return value;
}

export function readMap(fields: Fields, key: string): Fields {
  return asFields(fields[key], key);
}

export function readList(fields: Fields, key: string): readonly unknown[] {
  const value = fields[key];
  if (!Array.isArray(value)) throw wrong(key, 'a list');
  return value;
}

export function readTexts(fields: Fields, key: string): string[] {
  return readList(fields, key).map((value) => {
    if (typeof value !== 'string') throw wrong(key, 'a list of texts');
    return value;
  });
}

export function readIntegers(fields: Fields, key: string): number[] {
  return readList(fields, key).map((value) => {
    if (!Number.isInteger(value)) throw wrong(key, 'a list of integers');
    return value as number;
  });
}

/** Reads the field with `read`. Returns `fallback` if it is missing or null. */
export function optional<Value, Fallback>(
  fields: Fields,
  key: string,
  read: (fields: Fields, key: string) => Value,
  fallback: Fallback,
): Value | Fallback {
  return isMissing(fields[key]) ? fallback : read(fields, key);
}
