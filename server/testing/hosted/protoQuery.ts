import {
  StructuredQueryFieldFilterOperator as Operator,
  type StructuredQuery,
  StructuredQueryDirection,
  type StructuredQueryFilter,
} from '@firestore-emulator/proto/dist/google/firestore/v1/query.js';
import type { Comparison, Filter, Query } from '../../../src/backend/Documents';
import { fieldPath, fromProto } from './protoValues';

const comparisons: Partial<Record<Operator, Comparison>> = {
  [Operator.EQUAL]: '==',
  [Operator.NOT_EQUAL]: '!=',
  [Operator.LESS_THAN]: '<',
  [Operator.LESS_THAN_OR_EQUAL]: '<=',
  [Operator.GREATER_THAN]: '>',
  [Operator.GREATER_THAN_OR_EQUAL]: '>=',
  [Operator.IN]: 'in',
  [Operator.ARRAY_CONTAINS]: 'array-contains',
};

function filtersIn(filter: StructuredQueryFilter): Filter[] {
  if (filter.has_composite_filter) return filter.composite_filter.filters.flatMap(filtersIn);
  if (!filter.has_field_filter) throw new Error('A filter that the stand-in does not know');
  const { field, op, value } = filter.field_filter;
  const is = comparisons[op];
  if (!is) throw new Error(`A comparison that the stand-in does not know: ${op}`);
  return [{ field: fieldPath(field.field_path), is, value: fromProto(value) }];
}

const isName = (field: readonly string[]) => field[0] === '__name__';

/** Converts a query from the hosted service's format. */
export function readQuery(collection: readonly string[], asked: StructuredQuery): Query {
  const filters = asked.has_where ? filtersIn(asked.where) : [];
  const ids = filters.find(({ field }) => isName(field))?.value as string[] | undefined;
  const orderBy = asked.order_by
    .map(({ field, direction }) => ({
      field: fieldPath(field.field_path),
      descending: direction === StructuredQueryDirection.DESCENDING,
    }))
    .filter(({ field }) => !isName(field));
  return {
    collection,
    where: filters.filter(({ field }) => !isName(field)),
    orderBy,
    ...(ids && { ids }),
    ...(asked.has_limit && { limit: asked.limit.value }),
    ...(asked.has_start_at && { startAfter: asked.start_at.values.map(fromProto) }),
    ...(asked.has_end_at && { endBefore: asked.end_at.values.map(fromProto) }),
  };
}
