import { BackendError } from '../../src/backend/BackendError';
import type { FieldChange, Query, WriteMap } from '../../src/backend/Documents';
import { documentLimit } from '../../src/backend/shared/protocol';
import { isStoredMap } from '../../src/backend/shared/values';
import type { Write } from '../../src/backend/shared/writes';

/** Checks of what arrives from outside: each answers the value with its type, or refuses it. */

export function refuse(message: string): never {
  throw new BackendError('invalid-argument', message);
}

export function checkText(value: unknown, what: string, limit = 1500): string {
  if (typeof value !== 'string' || value === '' || value.length > limit) refuse(`${what} is not a text`);
  return value;
}

/** Ids are single path segments. */
function checkId(value: unknown): string {
  const id = checkText(value, 'An id');
  if (id.includes('/') || id === '.' || id === '..') refuse(`Not an id: ${id}`);
  return id;
}

function checkPath(value: unknown, remainder: 0 | 1, what: string): string[] {
  if (!Array.isArray(value) || value.length === 0 || value.length > 20 || value.length % 2 !== remainder) {
    refuse(`Not the path of a ${what}`);
  }
  return value.map(checkId);
}

export const checkDocumentPath = (value: unknown) => checkPath(value, 0, 'document');
const checkCollectionPath = (value: unknown) => checkPath(value, 1, 'collection');

/** Keys like `__proto__` would reach into the objects themselves. */
function checkKey(key: unknown): string {
  const name = checkText(key, 'A field name');
  if (/^__.*__$/.test(name)) refuse(`Not a field name: ${name}`);
  return name;
}

function checkFieldPath(value: unknown): string[] {
  if (!Array.isArray(value) || value.length === 0 || value.length > 20) refuse('Not a field path');
  return value.map(checkKey);
}

function checkValue(value: unknown, depth = 0): void {
  if (depth > 20) refuse('Values are nested too deeply');
  if (Array.isArray(value)) {
    for (const item of value) checkValue(item, depth + 1);
  } else if (isStoredMap(value)) {
    for (const [key, item] of Object.entries(value)) {
      checkKey(key);
      checkValue(item, depth + 1);
    }
    const { marker, by, values } = value;
    if (marker === 'increment' && typeof by !== 'number') refuse('An increment needs a number');
    if ((marker === 'arrayUnion' || marker === 'arrayRemove') && !Array.isArray(values)) {
      refuse('A list change needs values');
    }
  }
}

export function checkWrite(value: unknown): Write {
  if (!isStoredMap(value)) refuse('Not a write');
  const path = checkDocumentPath(value.path);
  switch (value.kind) {
    case 'delete':
      return { kind: 'delete', path };
    case 'set':
      if (!isStoredMap(value.data)) refuse('A document is a map');
      checkValue(value.data);
      return { kind: 'set', path, data: value.data as WriteMap };
    case 'update': {
      if (!Array.isArray(value.changes)) refuse('An update needs changes');
      const changes = value.changes.map((change): FieldChange => {
        if (!Array.isArray(change) || change.length !== 2) refuse('Not a field change');
        checkValue(change[1]);
        return [checkFieldPath(change[0]), change[1] as FieldChange[1]];
      });
      return { kind: 'update', path, changes };
    }
    default:
      return refuse('Not a write');
  }
}

export function checkSize(text: string, path: readonly string[]): string {
  if (text.length > documentLimit || Buffer.byteLength(text) > documentLimit) {
    refuse(`The document is too large: ${path.join('/')}`);
  }
  return text;
}

const comparisons = new Set(['==', '!=', '<', '<=', '>', '>=', 'in', 'array-contains']);

export function checkQuery(value: unknown): Query {
  if (!isStoredMap(value)) refuse('Not a query');
  const { where, ids, orderBy, limit, startAfter, endBefore } = value;
  const collection = checkCollectionPath(value.collection);
  const lists = { where, ids, orderBy, startAfter, endBefore };
  for (const [name, list] of Object.entries(lists)) {
    if (list !== undefined && (!Array.isArray(list) || list.length > 1000)) refuse(`Not a list: ${name}`);
  }
  if (limit !== undefined && (!Number.isInteger(limit) || (limit as number) < 1)) refuse('Not a limit');
  for (const filter of (where as unknown[]) ?? []) {
    if (!isStoredMap(filter) || !comparisons.has(filter.is as string) || filter.value === undefined) {
      refuse('Not a filter');
    }
    checkFieldPath(filter.field);
  }
  for (const order of (orderBy as unknown[]) ?? []) {
    if (!isStoredMap(order)) refuse('Not an order');
    checkFieldPath(order.field);
  }
  (ids as unknown[] | undefined)?.forEach(checkId);
  return { ...(value as unknown as Query), collection };
}
