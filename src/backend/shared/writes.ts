import { BackendError } from '../BackendError';
import type {
  DocumentPath,
  FieldChange,
  StoredMap,
  StoredValue,
  WriteMap,
  WriteMarker,
  WriteValue,
} from '../Documents';
import { Timestamp } from '../Timestamp';
import { isStoredMap, sameValue } from './values';

export type Write =
  | { readonly kind: 'set'; readonly path: DocumentPath; readonly data: WriteMap }
  | { readonly kind: 'update'; readonly path: DocumentPath; readonly changes: readonly FieldChange[] }
  | { readonly kind: 'delete'; readonly path: DocumentPath };

/**
 * The document after a write; undefined when there is none. The server carries writes out with it, and the
 * client shows its own ones with it before the server has answered: then the server's time is null.
 */
export function applyWrite(
  before: StoredMap | undefined,
  write: Write,
  serverTime: Timestamp | null,
): StoredMap | undefined {
  switch (write.kind) {
    case 'delete':
      return undefined;
    case 'set':
      return resolveMap(write.data, serverTime);
    case 'update':
      if (!before) {
        throw new BackendError('not-found', `No document to update: ${write.path.join('/')}`);
      }
      return write.changes.reduce(
        (document, [path, value]) => changeField(document, path, value, serverTime),
        before,
      );
  }
}

function changeField(
  map: StoredMap,
  path: readonly string[],
  value: WriteValue,
  serverTime: Timestamp | null,
): StoredMap {
  const [key, ...rest] = path;
  if (key === undefined) throw new BackendError('invalid-argument', 'A field path is empty');
  const previous = Object.hasOwn(map, key) ? map[key] : undefined;
  const removes = isMarker(value) && value.marker === 'deleteField';
  if (removes && (previous === undefined || (rest.length > 0 && !isStoredMap(previous)))) return map;
  const next =
    rest.length > 0
      ? changeField(isStoredMap(previous) ? previous : {}, rest, value, serverTime)
      : resolve(value, previous, serverTime);
  const changed = { ...map };
  if (next === undefined) delete changed[key];
  else changed[key] = next;
  return changed;
}

function resolve(
  value: WriteValue | undefined,
  previous: StoredValue | undefined,
  serverTime: Timestamp | null,
): StoredValue | undefined {
  if (isMarker(value)) return resolveMarker(value, previous, serverTime);
  if (Array.isArray(value)) return value.map((item) => resolve(item, undefined, serverTime) ?? null);
  if (typeof value === 'object' && value !== null && !(value instanceof Timestamp)) {
    return resolveMap(value as WriteMap, serverTime);
  }
  return value;
}

function resolveMap(map: WriteMap, serverTime: Timestamp | null): StoredMap {
  const resolved: StoredMap = {};
  for (const [key, value] of Object.entries(map)) {
    const next = resolve(value, undefined, serverTime);
    if (next !== undefined) resolved[key] = next;
  }
  return resolved;
}

function resolveMarker(
  marker: WriteMarker,
  previous: StoredValue | undefined,
  serverTime: Timestamp | null,
): StoredValue | undefined {
  const list = Array.isArray(previous) ? previous : [];
  switch (marker.marker) {
    case 'serverTime':
      return serverTime;
    case 'increment':
      return (typeof previous === 'number' ? previous : 0) + marker.by;
    case 'arrayUnion': {
      const union = [...list];
      for (const value of marker.values) if (!union.some((item) => sameValue(item, value))) union.push(value);
      return union;
    }
    case 'arrayRemove':
      return list.filter((item) => !marker.values.some((value) => sameValue(item, value)));
    case 'deleteField':
      return undefined;
  }
}

const markers = new Set(['serverTime', 'increment', 'arrayUnion', 'arrayRemove', 'deleteField']);

export function isMarker(value: unknown): value is WriteMarker {
  return isStoredMap(value) && typeof value.marker === 'string' && markers.has(value.marker);
}
