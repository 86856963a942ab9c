import type { Comparison, Filter, StoredValue } from '../backend/Documents';
import type { Compared, Dotted, FieldPath } from '../backend/FieldPath';
import type { CollectionName, StoredOf } from './collections';

/**
 * Returns one condition of a query: `where('drawings_v3', 'gid', '==', groupId)`. Nested fields have dots: `meta.ct`.
 */
export const where = <
  Name extends CollectionName,
  Field extends Dotted<FieldPath<StoredOf<Name>>>,
  Is extends Comparison,
>(
  _kind: Name,
  field: Field,
  is: Is,
  value: Compared<StoredOf<Name>, Field, Is>,
): Filter<StoredOf<Name>> => ({
  field: field.split('.') as unknown as FieldPath<StoredOf<Name>>,
  is,
  value: value as StoredValue,
});
