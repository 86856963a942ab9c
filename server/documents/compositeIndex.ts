import type { Query } from '../../src/backend/Documents';

/**
 * Names the fields that a query looks for and then sorts by: `pid -meta.ct`. A minus stands before one that falls,
 * brackets behind a list that is searched. Undefined where an index of single fields is enough.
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
