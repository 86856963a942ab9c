import type { Comparison, Query, StoredValue } from '../../src/backend/Documents';
import { Timestamp } from '../../src/backend/Timestamp';

/** Version of the keys. Raise it when they are built differently; then the index is rebuilt. */
export const keyFormat = 2;

/** Returns a key that sorts like the value. All lists and maps have the same key; they are sorted after reading. */
export function indexKey(value: StoredValue): string {
  if (value === null) return 'a';
  if (typeof value === 'boolean') return `b${Number(value)}`;
  if (typeof value === 'number') return `c${sortableNumber(value)}`;
  if (value instanceof Timestamp) {
    const seconds = String(value.seconds + 1e13).padStart(14, '0');
    return `d${seconds}${String(value.nanoseconds).padStart(9, '0')}`;
  }
  return typeof value === 'string' ? `e${value}` : 'f';
}

function sortableNumber(value: number): string {
  const bytes = Buffer.alloc(8);
  bytes.writeDoubleBE(value + 0);
  const bits = bytes.readBigUInt64BE();
  const sign = 1n << 63n;
  return (bits & sign ? BigInt.asUintN(64, ~bits) : bits | sign).toString(16).padStart(16, '0');
}

/** Returns all keys under which a value is found. Lists are also found by each of their items. */
export function indexKeys(value: StoredValue | undefined): string[] {
  if (value === undefined) return [];
  const items = Array.isArray(value) ? value.map(indexKey) : [];
  return [...new Set([indexKey(value), ...items])];
}

/** How to look up a query's documents: through one indexed field, in that field's order if `order` is set. */
interface Lookup {
  readonly field: string;
  readonly conditions: readonly string[];
  readonly values: readonly string[];
  readonly order?: 'ASC' | 'DESC';
  /** Further indexed conditions that the documents must meet. */
  readonly also?: readonly Condition[];
}

interface Condition {
  readonly field: string;
  readonly condition: string;
  readonly values: readonly string[];
}

/** An `in` filter with more values doesn't use the index. */
const maxValues = 100;

/**
 * Chooses the index for a query. An exact value leaves few documents, so it comes first. A boolean or an `in` filter
 * may leave most of them; if the query has an order and a limit, following that order is faster.
 */
export function planQuery(query: Query, indexes: ReadonlyArray<readonly string[]>): Lookup | 'all' {
  const names = new Set(indexes.map((field) => field.join('.')));
  const filters = (query.where ?? []).flatMap(({ field, is, value }) => {
    const condition = names.has(field.join('.')) ? conditionFor(is, value) : undefined;
    return condition ? [{ field: field.join('.'), is, value, ...condition }] : [];
  });
  const lookup = (field: string, parts: typeof filters) => ({
    field,
    conditions: parts.map(({ condition }) => condition),
    values: parts.flatMap(({ values }) => values),
  });

  const narrow = filters.find(({ is, value }) => isExact(is) && typeof value !== 'boolean');
  if (narrow) {
    const also = filters.filter((filter) => filter !== narrow && isExact(filter.is));
    return { ...lookup(narrow.field, [narrow]), also };
  }

  const [first] = query.orderBy ?? [];
  const order = first?.field.join('.') ?? '';
  if (first && query.limit !== undefined && names.has(order)) {
    const ends = filters.filter(({ field, is }) => field === order && !isExact(is) && is !== 'in');
    const along = lookup(order, [...ends, ...cursorEnds(query, order)]);
    return { ...along, order: first.descending ? 'DESC' : 'ASC' };
  }
  const wide = filters.find(({ is }) => isExact(is) || is === 'in');
  if (wide) return lookup(wide.field, [wide]);
  const [range] = filters;
  // Uses all conditions on the field, i.e. both ends of a range.
  return range
    ? lookup(
        range.field,
        filters.filter(({ field }) => field === range.field),
      )
    : 'all';
}

const isExact = (is: Comparison) => is === '==' || is === 'array-contains';

function conditionFor(
  is: Comparison,
  value: StoredValue,
): { condition: string; values: string[] } | undefined {
  // Matches all documents that have the field.
  if (is === '!=') return { condition: "value > ''", values: [] };
  if (is === 'in') {
    if (!Array.isArray(value) || value.length > maxValues) return undefined;
    return { condition: `value IN (${value.map(() => '?')})`, values: value.map(indexKey) };
  }
  const key = indexKey(value);
  // All lists and maps have the same key, so the index can only find all of them. The exact comparison follows after
  // reading.
  return { condition: `value ${isExact(is) || key === 'f' ? '=' : is} ?`, values: [key] };
}

/**
 * Returns the conditions for a query's cursors. Documents with the same key as a cursor are compared after reading.
 */
function cursorEnds({ orderBy = [], startAfter, endBefore }: Query, field: string) {
  const down = orderBy[0]?.descending === true;
  const ends = [
    [startAfter?.[0], down ? '<=' : '>='],
    [endBefore?.[0], down ? '>=' : '<='],
  ] as const;
  return ends.flatMap(([value, is]) =>
    value === undefined ? [] : [{ field, is, value, condition: `value ${is} ?`, values: [indexKey(value)] }],
  );
}
