import { BackendError } from '../../src/backend/BackendError';
import type { StoredValue } from '../../src/backend/Documents';
import { Timestamp } from '../../src/backend/Timestamp';
import { asFields, type Fields } from '../../src/records/fields';
import { isoText } from '../../src/records/times';
import type { Call } from './Functions';

/** Reads the arguments of a call. Refuses the call if they are invalid. */
export function argumentsOf<Arguments>({ data }: Call, read: (fields: Fields) => Arguments): Arguments {
  try {
    return read(asFields(data, 'arguments'));
  } catch (error) {
    throw new BackendError('invalid-argument', error instanceof Error ? error.message : 'Bad arguments');
  }
}

/** Converts a stored value to one that JSON supports. */
export function forJson(value: StoredValue, writeTime: (time: Timestamp) => unknown = isoText): unknown {
  if (value instanceof Timestamp) return writeTime(value);
  if (Array.isArray(value)) return value.map((item) => forJson(item, writeTime));
  if (typeof value !== 'object' || value === null) return value;
  return Object.fromEntries(Object.entries(value).map(([key, part]) => [key, forJson(part, writeTime)]));
}

export const listResponse = (entries: readonly unknown[]): string =>
  JSON.stringify({ success: true, data: entries });
