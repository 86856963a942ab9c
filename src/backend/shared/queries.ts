import type { Filter, Query, StoredMap, StoredValue } from '../Documents';
import { compareValues, sameKind, sameValue, valueAt } from './values';

/** A document in a query. The rules below apply to stored results, live results and a player's pending writes. */

export interface Found {
  readonly id: string;
  readonly data: StoredMap;
}

/** Returns true if the document matches the query, ignoring its limit. */
export function matches(query: Query, found: Found): boolean {
  if (query.ids && !query.ids.includes(found.id)) return false;
  const where = query.where ?? [];
  if (!where.every((filter) => passes(filter, valueAt(found.data, filter.field)))) return false;
  const orders = query.orderBy ?? [];
  if (orders.some((order) => valueAt(found.data, order.field) === undefined)) return false;
  if (query.startAfter && compareToCursor(query, found, query.startAfter) <= 0) return false;
  if (query.endBefore && compareToCursor(query, found, query.endBefore) >= 0) return false;
  return true;
}

function passes(filter: Filter, value: StoredValue | undefined): boolean {
  if (value === undefined) return false;
  const wanted = filter.value;
  switch (filter.is) {
    case '==':
      return sameValue(value, wanted);
    case '!=':
      return value !== null && !sameValue(value, wanted);
    case 'in':
      // `includes` is much faster, but can't compare times, lists and maps.
      return (
        Array.isArray(wanted) &&
        (wanted.includes(value) ||
          (typeof value === 'object' && wanted.some((item) => sameValue(item, value))))
      );
    case 'array-contains':
      return Array.isArray(value) && value.some((item) => sameValue(item, wanted));
    case '<':
      return sameKind(value, wanted) && compareValues(value, wanted) < 0;
    case '<=':
      return sameKind(value, wanted) && compareValues(value, wanted) <= 0;
    case '>':
      return sameKind(value, wanted) && compareValues(value, wanted) > 0;
    case '>=':
      return sameKind(value, wanted) && compareValues(value, wanted) >= 0;
  }
}

/** A document's position in a result: its ordering values, then its id. */
export type SortKey = readonly StoredValue[];

export function sortKeyOf(query: Query, { id, data }: Found): SortKey {
  return [...(query.orderBy ?? []).map(({ field }) => valueAt(data, field) ?? null), id];
}

/** Ids are sorted in the direction of the last ordering field. */
export function compareSortKeys({ orderBy = [] }: Query, a: SortKey, b: SortKey): number {
  for (const [at, value] of a.entries()) {
    const compared = compareValues(value, b[at] ?? null);
    if (compared !== 0) return orderBy[Math.min(at, orderBy.length - 1)]?.descending ? -compared : compared;
  }
  return 0;
}

/** A cursor may lack the last values of a sort key, then it stands for all documents with the same first values. */
const compareToCursor = (query: Query, found: Found, cursor: SortKey): number =>
  compareSortKeys(query, sortKeyOf(query, found).slice(0, cursor.length), cursor);

/** Sorts matching documents and applies the limit. */
export function arrange<Item extends Found>(query: Query, found: readonly Item[]): Item[] {
  return found
    .map((item) => ({ item, place: sortKeyOf(query, item) }))
    .sort((a, b) => compareSortKeys(query, a.place, b.place))
    .slice(0, query.limit)
    .map(({ item }) => item);
}
