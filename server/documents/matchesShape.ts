import type { StoredMap, StoredValue } from '../../src/backend/Documents';
import { isStoredMap, sameValue } from '../../src/backend/shared/values';
import type { Fields } from '../../src/records/fields';
import { defaultMaxLength, type Field, type FieldTable } from '../../src/records/shape';
import { readable } from './rules/readable';

type Stored = StoredValue | undefined;

/**
 * Returns true if a player's write contains only what the game would write: known fields of the right type, within
 * their length limits. Checks only what the write changes, so that players can still use older documents that have
 * other content, and can shorten what is too long.
 */
export function matchesShape(table: FieldTable, before: Stored, after: StoredMap): boolean {
  const [fields, old] = [fieldsByKey(table), isStoredMap(before) ? before : undefined];
  const isKept = (key: string) => after[key] === undefined && old !== undefined && old[key] === undefined;
  return (
    Object.keys(after).every((key) => fields.has(key) || sameValue(old?.[key], after[key])) &&
    [...fields].every(([key, field]) => isKept(key) || matchesField(field, old?.[key], after, key))
  );
}

function matchesField(field: Field<unknown>, before: Stored, holder: Fields, key: string): boolean {
  const value = holder[key] as Stored;
  if (value !== undefined && value === before) return true;
  // Above this, adding 1 changes nothing.
  if (typeof value === 'number' && Math.abs(value) > Number.MAX_SAFE_INTEGER) return false;
  const { fields, itemField, maxLength = defaultMaxLength } = field;
  if (value !== undefined && value !== null) {
    if (fields) return isStoredMap(value) && matchesShape(fields, before, value);
    if (itemField) return matchesItems(field, itemField, before, value);
    // The readers of times accept any value, so lists and maps are refused here.
    if (Array.isArray(value) || isStoredMap(value)) return false;
    if (typeof value === 'string' && value.length > maxLength) return false;
    if (typeof value === 'string' && field.isReadable) return field.isReadable(value);
  }
  return readable(() => [field.read(holder, key)]) !== undefined;
}

/** Checks the items of a list or the entries of a map. */
function matchesItems(
  { maxLength = defaultMaxLength, keyPattern = anyKey }: Field<unknown>,
  itemField: Field<unknown>,
  before: Stored,
  value: StoredValue,
): boolean {
  if (Array.isArray(value)) {
    const known = new Set(Array.isArray(before) ? before : []);
    const isRoom = value.length <= Math.max(maxLength, known.size);
    return (
      isRoom &&
      value.every(
        (item, at) => known.has(item) || matchesField(itemField, undefined, { [at]: item }, String(at)),
      )
    );
  }
  if (!isStoredMap(value)) return false;
  const [old, keys] = [isStoredMap(before) ? before : {}, Object.keys(value)];
  const isKey = (key: string) => key.length <= defaultMaxLength && keyPattern.test(key);
  return (
    keys.length <= Math.max(maxLength, Object.keys(old).length) &&
    keys.every((key) => isKey(key) && matchesField(itemField, old[key], value, key))
  );
}

const anyKey = /^/;

const known = new WeakMap<FieldTable, ReadonlyMap<string, Field<unknown>>>();

function fieldsByKey(table: FieldTable): ReadonlyMap<string, Field<unknown>> {
  const fields = known.get(table) ?? new Map(Object.entries(table).map(([name, f]) => [f.key ?? name, f]));
  known.set(table, fields);
  return fields;
}
