import type { StoredMap, StoredValue } from '../../src/backend/Documents';
import { isStoredMap, sameValue } from '../../src/backend/shared/values';
import { Timestamp } from '../../src/backend/Timestamp';
import type { Field, FieldTable } from '../../src/records/shape';
import { readable } from './rules/readable';

/** Milliseconds by which a phone's idea of the backend's clock may be wrong. Within them, a time stays as it is. */
const tolerance = 60_000;

/**
 * Returns a player's document with the latest possible time in place of any later one, see `Field.maxAhead`. Refusing
 * it would lose the moves of phones whose clock is wrong. Leaves what the write doesn't change.
 */
export function correctTimes(
  table: FieldTable,
  before: StoredValue | undefined,
  after: StoredMap,
  now: Timestamp,
): StoredMap {
  let corrected = after;
  for (const [name, field] of Object.entries(table)) {
    const key = field.key ?? name;
    const value = after[key];
    const old = isStoredMap(before) ? before[key] : undefined;
    if (value === undefined || value === null || value === old) continue;
    const right = correctField(field, old, value, now);
    if (right !== value) corrected = { ...corrected, [key]: right };
  }
  return corrected;
}

function correctField(
  { maxAhead, read, fields, itemField }: Field<unknown>,
  before: StoredValue | undefined,
  value: StoredValue,
  now: Timestamp,
): StoredValue {
  if (maxAhead !== undefined) {
    // Times of older games may be texts or numbers.
    const time = value instanceof Timestamp ? value : readable(() => read({ value }, 'value'));
    if (!(time instanceof Timestamp) || sameValue(before, value)) return value;
    const latest = now.toMillis() + maxAhead;
    return time.toMillis() > latest + tolerance ? Timestamp.fromMillis(latest) : time;
  }
  if (!isStoredMap(value)) return value;
  if (fields) return correctTimes(fields, before, value, now);
  // The entries of a map by id.
  return itemField?.fields
    ? correctTimes(Object.fromEntries(Object.keys(value).map((id) => [id, itemField])), before, value, now)
    : value;
}
