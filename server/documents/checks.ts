import { BackendError } from '../../src/backend/BackendError';
import type {
  Comparison,
  FieldChange,
  Filter,
  Query,
  StoredValue,
  WriteMap,
} from '../../src/backend/Documents';
import { isId } from '../../src/backend/shared/ids';
import { documentLimit } from '../../src/backend/shared/protocol';
import { isStoredMap, toText } from '../../src/backend/shared/values';
import type { Write } from '../../src/backend/shared/writes';

/** Checks for data from outside. Each returns the value with its type, or throws. */

export function refuse(message: string): never {
  throw new BackendError('invalid-argument', message);
}

export function checkText(value: unknown, what: string, limit = 1500): string {
  if (typeof value !== 'string' || value === '' || value.length > limit) refuse(`${what} is not a text`);
  return value;
}

export function checkList(value: unknown, what: string, most: number): readonly unknown[] {
  return Array.isArray(value) && value.length <= most
    ? value
    : refuse(`${what}: not a list of at most ${most}`);
}

/** Ids must be single path segments. */
function checkId(value: unknown): string {
  const id = checkText(value, 'An id');
  return isId(id) ? id : refuse(`Not an id: ${id}`);
}

function checkPath(value: unknown, remainder: 0 | 1, what: string): string[] {
  if (!Array.isArray(value) || value.length === 0 || value.length > 20 || value.length % 2 !== remainder) {
    refuse(`Not the path of a ${what}`);
  }
  return value.map(checkId);
}

export const checkDocumentPath = (value: unknown) => checkPath(value, 0, 'document');
const checkCollectionPath = (value: unknown) => checkPath(value, 1, 'collection');

/** Refuses keys like `__proto__`, which would change the JavaScript objects themselves. */
function checkKey(key: unknown): string {
  const name = checkText(key, 'A field name');
  if (/^__.*__$/.test(name)) refuse(`Not a field name: ${name}`);
  return name;
}

function checkFieldPath(value: unknown): string[] {
  if (!Array.isArray(value) || value.length === 0 || value.length > 20) refuse('Not a field path');
  return value.map(checkKey);
}

/** Most fields changed at once, and most items added to or removed from a list. The game needs a few dozen. */
const maxChanges = 500;
const maxListValues = 1000;

/** Checks a value for documents, presence nodes and queries. */
export function checkValue(value: unknown, depth = 0): void {
  if (depth > 20) refuse('Values are nested too deeply');
  if (typeof value === 'number' && !Number.isFinite(value)) refuse('A number is not finite');
  if (Array.isArray(value)) {
    for (const item of value) checkValue(item, depth + 1);
  } else if (isStoredMap(value)) {
    for (const [key, item] of Object.entries(value)) {
      checkKey(key);
      checkValue(item, depth + 1);
    }
    const { marker, by, values } = value;
    if (marker === 'increment' && typeof by !== 'number') refuse('An increment needs a number');
    if (marker === 'arrayUnion' || marker === 'arrayRemove') checkList(values, 'Values', maxListValues);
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
      const changes = checkList(value.changes, 'Changes', maxChanges).map((change): FieldChange => {
        if (!Array.isArray(change) || change.length !== 2) refuse('Not a field change');
        checkValue(change[1]);
        return [checkFieldPath(change[0]), change[1] as FieldChange[1]];
      });
      // Each change of a list copies it, so many changes of one field would be slow.
      const fields = new Set(changes.map(([field]) => toText(field)));
      if (fields.size < changes.length) refuse('A field is changed twice');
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

const comparisons: ReadonlySet<unknown> = new Set<Comparison>([
  '==',
  '!=',
  '<',
  '<=',
  '>',
  '>=',
  'in',
  'array-contains',
]);

/** Limits of a query. The game's screens need far less. */
const maxFilters = 10;
const maxOrders = 5;
const maxChoices = 100;
const maxIds = 500;
const maxQueryLength = 100_000;

const holdsMap = (value: unknown): boolean =>
  Array.isArray(value) ? value.some(holdsMap) : isStoredMap(value);

/**
 * Checks a value with which documents are compared. Comparing maps takes long, and each change is compared with all live
 * queries. The game never looks for one.
 */
function checkCompared(value: unknown): void {
  checkValue(value);
  if (holdsMap(value)) refuse('Documents are not found by a map');
}

function checkFilter(value: unknown): Filter {
  if (!isStoredMap(value) || !comparisons.has(value.is) || value.value === undefined) refuse('Not a filter');
  if (value.is === 'in') checkList(value.value, 'Choices', maxChoices);
  checkCompared(value.value);
  return { field: checkFieldPath(value.field), is: value.is as Comparison, value: value.value };
}

function checkOrder(value: unknown): { field: string[]; descending: boolean } {
  if (!isStoredMap(value)) refuse('Not an order');
  return { field: checkFieldPath(value.field), descending: value.descending === true };
}

function checkCursor(value: unknown): readonly StoredValue[] {
  const cursor = checkList(value, 'A cursor', maxOrders);
  checkCompared(cursor);
  return cursor as readonly StoredValue[];
}

export function checkQuery(value: unknown): Query {
  if (!isStoredMap(value)) refuse('Not a query');
  const { where, ids, orderBy, limit, startAfter, endBefore } = value;
  if (limit !== undefined && (!Number.isSafeInteger(limit) || Number(limit) < 1)) refuse('Not a limit');
  const query = {
    collection: checkCollectionPath(value.collection),
    ...(where !== undefined && { where: checkList(where, 'Filters', maxFilters).map(checkFilter) }),
    ...(ids !== undefined && { ids: checkList(ids, 'Ids', maxIds).map(checkId) }),
    ...(orderBy !== undefined && { orderBy: checkList(orderBy, 'Orders', maxOrders).map(checkOrder) }),
    ...(limit !== undefined && { limit: Number(limit) }),
    ...(startAfter !== undefined && { startAfter: checkCursor(startAfter) }),
    ...(endBefore !== undefined && { endBefore: checkCursor(endBefore) }),
  };
  return toText(query).length <= maxQueryLength ? query : refuse('The question is too long');
}
