import type { Comparison, Query, StoredValue } from '../../src/backend/Documents';
import { Timestamp } from '../../src/backend/Timestamp';

/** Counts up when keys are built in another way: the index is made anew then. */
export const keyFormat = 2;

/** Keys sort as the values do. Lists and maps share one key: their order is worked out when they are read. */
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

/** A list is found by each of its items as well. */
export function indexKeys(value: StoredValue | undefined): string[] {
  if (value === undefined) return [];
  const items = Array.isArray(value) ? value.map(indexKey) : [];
  return [...new Set([indexKey(value), ...items])];
}

/** How the documents of a query are looked up: by one indexed field, along its order where one is named. */
interface Lookup {
  readonly field: string;
  readonly conditions: readonly string[];
  readonly values: readonly string[];
  readonly order?: 'ASC' | 'DESC';
  /** What else has to be true of each, as far as the index knows. */
  readonly also?: readonly Condition[];
}

interface Condition {
  readonly field: string;
  readonly condition: string;
  readonly values: readonly string[];
}

/** More values than this are not looked up one by one. */
const maxValues = 100;

/**
 * An exact value leaves few documents. Yes or no, or one of a list, may leave most of them: where only the first in
 * some order are wanted, that order finds them sooner.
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
  // Both ends of a range narrow it.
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
  // All that have the field at all.
  if (is === '!=') return { condition: "value > ''", values: [] };
  if (is === 'in') {
    if (!Array.isArray(value) || value.length > maxValues) return undefined;
    return { condition: `value IN (${value.map(() => '?')})`, values: value.map(indexKey) };
  }
  const key = indexKey(value);
  // Lists and maps have one key for all, so only documents with that key can come before or after them.
  return { condition: `value ${isExact(is) || key === 'f' ? '=' : is} ?`, values: [key] };
}

/** Where a page of an ordered list begins or ends; the exact place is found among equal keys. */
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
