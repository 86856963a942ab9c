import {
  arrayRemove,
  arrayUnion,
  deleteField,
  Timestamp as HostedTime,
  increment,
  serverTimestamp,
} from 'firebase/firestore';
import { BackendError } from '../BackendError';
import type { StoredMap, StoredValue, WriteMap, WriteMarker, WriteValue } from '../Documents';
import { isMarker } from '../shared/writes';
import { Timestamp } from '../Timestamp';

/** The project keeps no list directly inside a list; there it lies in a map that has only this key. */
const innerList = '[]';

export function toHostedMap(map: WriteMap): Record<string, unknown> {
  const entries = Object.entries(map).map(([key, value]) => [key, toHosted(value)] as const);
  return Object.fromEntries(entries.filter(([, value]) => value !== undefined));
}

/** Undefined for what leaves no trace in a document. */
export function toHosted(value: WriteValue | undefined): unknown {
  if (value === undefined || value === null) return value;
  if (isMarker(value)) return value.marker === 'deleteField' ? undefined : toHostedMarker(value);
  if (value instanceof Timestamp) return new HostedTime(value.seconds, value.nanoseconds);
  if (Array.isArray(value)) return value.map(toItem);
  if (typeof value === 'object') return toHostedMap(value as WriteMap);
  if (typeof value === 'number' && !Number.isFinite(value)) {
    throw new BackendError('invalid-argument', 'A number that is not finite cannot be stored');
  }
  return value;
}

const toItem = (item: WriteValue): unknown =>
  Array.isArray(item) ? { [innerList]: item.map(toItem) } : (toHosted(item) ?? null);

/** Only a change of a field itself can take that field away. */
export const toHostedChange = (value: WriteValue): unknown =>
  isMarker(value) ? toHostedMarker(value) : toHosted(value);

function toHostedMarker(marker: WriteMarker): unknown {
  switch (marker.marker) {
    case 'serverTime':
      return serverTimestamp();
    case 'increment':
      return increment(marker.by);
    case 'arrayUnion':
      return arrayUnion(...marker.values.map(toItem));
    case 'arrayRemove':
      return arrayRemove(...marker.values.map(toItem));
    case 'deleteField':
      return deleteField();
  }
}

/** A value of a kind that the game doesn't know counts as absent, so that the rest of its document is of use. */
export function fromHostedMap(map: object, place: string): StoredMap {
  return Object.fromEntries(
    Object.entries(map).flatMap(([key, value]) => {
      const known = fromHosted(value, `${place}.${key}`);
      return known === undefined ? [] : [[key, known]];
    }),
  );
}

function fromHosted(value: unknown, place: string): StoredValue | undefined {
  if (value === null || ['string', 'number', 'boolean'].includes(typeof value)) return value as StoredValue;
  if (value instanceof HostedTime) return new Timestamp(value.seconds, value.nanoseconds);
  if (Array.isArray(value)) {
    return value.map((item) => fromHosted(item, place)).filter((item) => item !== undefined);
  }
  if (typeof value === 'object' && [Object.prototype, null].includes(Object.getPrototypeOf(value))) {
    const map = fromHostedMap(value, place);
    return Object.keys(map).length === 1 && Array.isArray(map[innerList]) ? map[innerList] : map;
  }
  console.warn(`${place} holds a value of a kind that the game does not know`);
  return undefined;
}
