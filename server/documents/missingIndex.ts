import type { Query } from '../../src/backend/Documents';
import type { Indexes } from './queryPlan';

/**
 * Returns the composite index that a query needs, e.g. `pid -meta.ct`: the filtered fields, then the sorted ones. A
 * minus means descending order, `[]` an `array-contains` filter. Undefined if single-field indexes are enough.
 */
function compositeIndex({ where = [], orderBy = [] }: Query): string | undefined {
  const isExact = (is: string) => ['==', 'in', 'array-contains'].includes(is);
  const exact = where.filter(({ is }) => isExact(is));
  const ranges = where.filter(({ is }) => !isExact(is)).map(({ field }) => ({ field, descending: false }));
  const sorted = new Map(
    [...ranges, ...orderBy].map(({ field, descending }) => [
      field.join('.'),
      `${descending ? '-' : ''}${field.join('.')}`,
    ]),
  );
  const looked = exact.map(({ field, is }) => `${field.join('.')}${is === 'array-contains' ? '[]' : ''}`);
  const parts = [...new Set(looked)].sort();
  if (sorted.size === 0 || (sorted.size === 1 && parts.length === 0)) return undefined;
  return [...parts, ...sorted.values()].join(' ');
}

/**
 * Returns the index that a query lacks on a hosted project: a composite one, or that of a single field. Undefined if it
 * has all.
 */
export function missingIndex(
  query: Query,
  { indexes = [], compositeIndexes = [] }: Indexes,
): string | undefined {
  if (query.ids) return undefined;
  const composite = compositeIndex(query);
  if (composite) return compositeIndexes.includes(composite) ? undefined : composite;
  const indexed = new Set(indexes.map((field) => field.join('.')));
  const { where = [], orderBy = [] } = query;
  return [...where, ...orderBy].map(({ field }) => field.join('.')).find((field) => !indexed.has(field));
}
