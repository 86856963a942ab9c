import type { Comparison, Filter, Query, StoredMap, StoredValue } from '../../src/backend/Documents';
import { valueAt } from '../../src/backend/shared/values';
import { Timestamp } from '../../src/backend/Timestamp';
import type { IndexesAndOwner } from '../../src/records/DocumentKind';

/** Version of the keys. Raise it when they are built differently; then the index is rebuilt. */
export const keyFormat = 3;

export type Indexes = Pick<IndexesAndOwner, 'indexes' | 'compositeIndexes'>;

/** Returns a key that sorts like the value. All lists and maps have the same key; they are sorted after reading. */
function indexKey(value: StoredValue): string {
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

/**
 * Returns the names of all indexes: a field, or two fields with a space between them. The second kind has one value's
 * documents in the order of another field, so that the newest drawings of a player are found without reading all.
 */
export const indexNames = ({ indexes = [], compositeIndexes = [] }: Indexes): string[] => [
  ...indexes.map((field) => field.join('.')),
  ...compositeIndexes.filter((name) => /^[^ [\]]+ [^ ]+$/.test(name)).map((name) => name.replace(' -', ' ')),
];

/** Returns all keys under which an index finds a document. Lists are also found by each of their items. */
export function indexKeys(index: string, data: StoredMap): string[] {
  const [value, order] = index.split(' ').map((field) => valueAt(data, field.split('.')));
  if (value === undefined) return [];
  if (index.includes(' ')) return order === undefined ? [] : [groupOf(value) + indexKey(order)];
  const items = Array.isArray(value) ? value.map(indexKey) : [];
  return [...new Set([indexKey(value), ...items])];
}

/** Start of all keys that a composite index has for this value. */
const groupOf = (value: StoredValue) => `${indexKey(value)}\u0001`;

/** How to look up a query's documents: through one index, in its order if `order` is set. */
interface Lookup {
  readonly index: string;
  readonly conditions: readonly string[];
  readonly values: readonly string[];
  readonly order?: 'ASC' | 'DESC';
  /**
   * Set if the documents have one key in common, and so come in the order of their ids: further indexed conditions that
   * they must meet.
   */
  readonly also?: readonly Condition[];
}

interface Condition {
  readonly field: string;
  readonly condition: string;
  readonly values: readonly string[];
}

/** Counts the documents that have a key in an index, up to `most`. */
type CountKeys = (index: string, key: string, most: number) => number;

/** An `in` filter with more values doesn't use the index. */
const maxValues = 100;

/**
 * Chooses the index for a query. An exact value leaves few documents, so it comes first. A boolean or an `in` filter
 * may leave most of them; if the query has an order and a limit, following that order is faster.
 */
export function planQuery(query: Query, indexes: Indexes, count: CountKeys): Lookup | 'all' {
  const names = new Set(indexNames(indexes));
  const filters = (query.where ?? []).flatMap(withItems).flatMap(({ field, is, value }) => {
    const condition = names.has(field.join('.')) ? conditionFor(is, value) : undefined;
    return condition ? [{ field: field.join('.'), is, value, ...condition }] : [];
  });
  const lookup = (index: string, parts: typeof filters) => ({
    index,
    conditions: parts.map(({ condition }) => condition),
    values: parts.flatMap(({ values }) => values),
  });

  const [first] = query.orderBy ?? [];
  const order = first?.field.join('.') ?? '';
  const isShort = first !== undefined && query.limit !== undefined;
  const direction = first?.descending ? 'DESC' : 'ASC';

  const group = filters.find(({ field, is }) => is === '==' && names.has(`${field} ${order}`));
  if (group && isShort) {
    const start = groupOf(group.value);
    const ends = cursorEnds(query, order).map(
      ({ condition, values }) => [condition, start + values[0]] as const,
    );
    const conditions = [
      ['value > ?', start] as const,
      ['value < ?', `${indexKey(group.value)}\u0002`] as const,
      ...ends,
    ];
    return {
      index: `${group.field} ${order}`,
      conditions: conditions.map(([condition]) => condition),
      values: conditions.map(([, value]) => value),
      order: direction,
    };
  }
  const exact = filters.filter(({ is }) => isExact(is));
  if (exact.some(({ value }) => typeof value !== 'boolean')) {
    const narrow = fewest(exact, count);
    return { ...lookup(narrow.field, [narrow]), also: exact.filter((filter) => filter !== narrow) };
  }
  if (isShort && names.has(order)) {
    const ends = filters.filter(({ field, is }) => field === order && !isExact(is) && is !== 'in');
    return { ...lookup(order, [...ends, ...cursorEnds(query, order)]), order: direction };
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

/** Most documents counted for one condition. Counting more would take longer than reading some in vain. */
const maxCounted = 100_000;

/**
 * Returns the condition that the fewest documents meet: one player of a game may have a hundred thousand others. Counts
 * no further than it has to, and each condition once, however often a query repeats it.
 */
function fewest<Of extends Condition>(conditions: readonly Of[], count: CountKeys): Of {
  const different = [...new Map(conditions.map((one) => [`${one.field} ${one.values[0]}`, one])).values()];
  if (different.length === 1) return different[0]!;
  for (let most = 100; ; most *= 10) {
    const counts = different.map(({ field, values }) => count(field, values[0]!, most));
    const least = Math.min(...counts);
    if (least < most || most >= maxCounted) return different[counts.indexOf(least)]!;
  }
}

/** Most items of a wanted list that are looked up. The two players of a game are enough to find it. */
const maxItems = 2;

/**
 * Replaces a filter for whole lists, which have no useful key, by filters for items that all wanted lists share. The exact
 * comparison follows after reading.
 */
function withItems(filter: Filter): Filter[] {
  const { field, is, value } = filter;
  const lists = is === '==' ? [value] : is === 'in' && Array.isArray(value) ? value : [];
  const [first = [], ...others] = lists.map((list) => new Set<StoredValue>(Array.isArray(list) ? list : []));
  const shared = [...first].filter((item) => others.every((list) => list.has(item))).slice(0, maxItems);
  return shared.length > 0 ? shared.map((item) => ({ field, is: 'array-contains', value: item })) : [filter];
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
 * Returns the conditions for a query's cursors. Documents with the same key as a cursor are compared after reading,
 * unless it stands for all of them.
 */
function cursorEnds({ orderBy = [], startAfter, endBefore }: Query, field: string) {
  const down = orderBy[0]?.descending === true;
  const ends = [
    [startAfter, down ? '<' : '>'],
    [endBefore, down ? '>' : '<'],
  ] as const;
  return ends.flatMap(([cursor, is]) => {
    const [value, ...more] = cursor ?? [];
    if (value === undefined) return [];
    const key = indexKey(value);
    const condition = `value ${more.length > 0 || key === 'f' ? `${is}=` : is} ?`;
    return [{ field, is, value, condition, values: [key] }];
  });
}
