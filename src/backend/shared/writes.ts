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
import { isStoredMap, ValueSet } from './values';

export type Write =
  | { readonly kind: 'set'; readonly path: DocumentPath; readonly data: WriteMap }
  | { readonly kind: 'update'; readonly path: DocumentPath; readonly changes: readonly FieldChange[] }
  | { readonly kind: 'delete'; readonly path: DocumentPath };

/**
 * Returns the document after a write; undefined if there is none. Used by the server to store writes, and by the
 * client to show its own before they are stored. The client passes the expected time.
 */
export function applyWrite(
  before: StoredMap | undefined,
  write: Write,
  serverTime: Timestamp,
): StoredMap | undefined {
  switch (write.kind) {
    case 'delete':
      return undefined;
    case 'set':
      return resolveMap(write.data, serverTime);
    case 'update': {
      if (!before) {
        throw new BackendError('not-found', `No document to update: ${write.path.join('/')}`);
      }
      const copy = copyOnce();
      return write.changes.reduce(
        (document, [path, value]) => changeField(copy, document, path, value, serverTime),
        before,
      );
    }
  }
}

type Copy = (map: StoredMap) => StoredMap;

/** Returns a function that copies each changed map once, however many of its fields change. */
function copyOnce(): Copy {
  const copies = new Set<StoredMap>();
  return (map) => {
    if (copies.has(map)) return map;
    const copied = { ...map };
    copies.add(copied);
    return copied;
  };
}

function changeField(
  copy: Copy,
  map: StoredMap,
  path: readonly string[],
  value: WriteValue,
  serverTime: Timestamp,
): StoredMap {
  const [key, ...rest] = path;
  if (key === undefined) throw new BackendError('invalid-argument', 'A field path is empty');
  const previous = Object.hasOwn(map, key) ? map[key] : undefined;
  const removes = isMarker(value) && value.marker === 'deleteField';
  if (removes && rest.length > 0 && !isStoredMap(previous)) return map;
  const next =
    rest.length > 0
      ? changeField(copy, isStoredMap(previous) ? previous : {}, rest, value, serverTime)
      : resolve(value, previous, serverTime);
  const changed = copy(map);
  if (next === undefined) delete changed[key];
  else changed[key] = next;
  return changed;
}

function resolve(
  value: WriteValue | undefined,
  previous: StoredValue | undefined,
  serverTime: Timestamp,
): StoredValue | undefined {
  if (isMarker(value)) return resolveMarker(value, previous, serverTime);
  if (Array.isArray(value)) return value.map((item) => resolve(item, undefined, serverTime) ?? null);
  if (typeof value === 'object' && value !== null && !(value instanceof Timestamp)) {
    return resolveMap(value as WriteMap, serverTime);
  }
  return value;
}

function resolveMap(map: WriteMap, serverTime: Timestamp): StoredMap {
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
  serverTime: Timestamp,
): StoredValue | undefined {
  const list = Array.isArray(previous) ? previous : [];
  switch (marker.marker) {
    case 'serverTime':
      return serverTime;
    case 'increment':
      return (typeof previous === 'number' ? previous : 0) + marker.by;
    case 'arrayUnion': {
      const known = new ValueSet(list);
      return [...list, ...marker.values.filter((value) => known.add(value))];
    }
    case 'arrayRemove': {
      const removed = new ValueSet(marker.values);
      return list.filter((item) => !removed.has(item));
    }
    case 'deleteField':
      return undefined;
  }
}

const markers = new Set(['serverTime', 'increment', 'arrayUnion', 'arrayRemove', 'deleteField']);

export function isMarker(value: unknown): value is WriteMarker {
  return isStoredMap(value) && typeof value.marker === 'string' && markers.has(value.marker);
}
