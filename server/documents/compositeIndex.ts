import type { Query } from '../../src/backend/Documents';

/**
 * Returns the composite index that a query needs, e.g. `pid -meta.ct`: the filtered fields, then the sorted ones. A
 * minus means descending order, `[]` an `array-contains` filter. Undefined if single-field indexes are enough.
 */
export function compositeIndex({ where = [], orderBy = [] }: Query): string | undefined {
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
