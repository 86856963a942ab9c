import {
  collection,
  documentId,
  endBefore,
  FieldPath,
  type Firestore,
  type Query as HostedQuery,
  limit,
  orderBy,
  type QueryConstraint,
  query,
  startAfter,
  where,
} from 'firebase/firestore';
import type { Query, StoredValue } from '../Documents';
import { hostedDocumentFormat } from './hostedDocumentFormat';

/** True if the query can't match anything. The project rejects filters with an empty list. */
export const findsNothing = ({ ids, where: filters = [] }: Query): boolean =>
  ids?.length === 0 || filters.some(({ is, value }) => is === 'in' && (value as StoredValue[]).length === 0);

/** Converts a query. Its results have a reliable order only if the query has an order or a limit. */
export function toHostedQuery(store: Firestore, asked: Query): HostedQuery {
  const { ids, orderBy: orders = [], limit: most, startAfter: first, endBefore: last } = asked;
  const isById = orders.length === 0 && (most !== undefined || first !== undefined || last !== undefined);
  const values = (cursor: readonly StoredValue[]) =>
    cursor.map((value) => hostedDocumentFormat.writeValue(value));
  const parts: Array<QueryConstraint | undefined | false> = [
    ...(asked.where ?? []).map(({ field, is, value }) =>
      where(new FieldPath(...field), is, hostedDocumentFormat.writeValue(value)),
    ),
    ids && where(documentId(), 'in', [...ids]),
    ...orders.map(({ field, descending }) => orderBy(new FieldPath(...field), descending ? 'desc' : 'asc')),
    isById && orderBy(documentId()),
    first && startAfter(...values(first)),
    last && endBefore(...values(last)),
    most !== undefined && limit(most),
  ];
  const constraints = parts.filter((part): part is QueryConstraint => Boolean(part));
  return query(collection(store, asked.collection.join('/')), ...constraints);
}
