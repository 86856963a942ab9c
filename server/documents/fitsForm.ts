import type { StoredMap, StoredValue } from '../../src/backend/Documents';
import { isStoredMap, sameValue } from '../../src/backend/shared/values';
import type { Fields } from '../../src/records/fields';
import { type Field, type FieldTable, usualMost } from '../../src/records/shape';
import { readable } from './rules/readable';

type Stored = StoredValue | undefined;

/**
 * Whether a write leaves only what the game itself would write: known fields of the right type, none longer than the
 * game makes them. Only what the write changes is looked at, so whatever older documents hold may stay, and what has
 * grown too long may shrink.
 */
export function fitsForm(form: FieldTable, before: Stored, after: StoredMap): boolean {
  const [fields, old] = [fieldsByKey(form), isStoredMap(before) ? before : undefined];
  const isKept = (key: string) => after[key] === undefined && old !== undefined && old[key] === undefined;
  return (
    Object.keys(after).every((key) => fields.has(key) || sameValue(old?.[key], after[key])) &&
    [...fields].every(([key, field]) => isKept(key) || fitsField(field, old?.[key], after, key))
  );
}

function fitsField(field: Field<unknown>, before: Stored, holder: Fields, key: string): boolean {
  const value = holder[key] as Stored;
  if (value !== undefined && value === before) return true;
  const { fields, each, most = usualMost } = field;
  if (value !== undefined && value !== null) {
    if (fields) return isStoredMap(value) && fitsForm(fields, before, value);
    if (each) return fitsEach(each, before, value, most);
    // Readers of times take whatever comes.
    if (Array.isArray(value) || isStoredMap(value)) return false;
    if (typeof value === 'string' && value.length > most) return false;
  }
  return readable(() => [field.read(holder, key)]) !== undefined;
}

/** The items of a list or the entries of a map. */
function fitsEach(each: Field<unknown>, before: Stored, value: StoredValue, most: number): boolean {
  if (Array.isArray(value)) {
    const known = new Set(Array.isArray(before) ? before : []);
    const isRoom = value.length <= Math.max(most, known.size);
    return (
      isRoom &&
      value.every((item, at) => known.has(item) || fitsField(each, undefined, { [at]: item }, String(at)))
    );
  }
  if (!isStoredMap(value)) return false;
  const [old, keys] = [isStoredMap(before) ? before : {}, Object.keys(value)];
  return (
    keys.length <= Math.max(most, Object.keys(old).length) &&
    keys.every((key) => key.length <= usualMost && fitsField(each, old[key], value, key))
  );
}

const known = new WeakMap<FieldTable, ReadonlyMap<string, Field<unknown>>>();

function fieldsByKey(form: FieldTable): ReadonlyMap<string, Field<unknown>> {
  const fields = known.get(form) ?? new Map(Object.entries(form).map(([name, f]) => [f.key ?? name, f]));
  known.set(form, fields);
  return fields;
}
