import type { FieldChange, StoredMap, StoredValue, WriteMap, WriteMarker } from './Documents';
import type { IsAny, IsById, Plain } from './FieldPath';
import { isStoredMap } from './shared/values';
import { isMarker } from './shared/writes';
import type { Timestamp } from './Timestamp';

type Marker<Name extends WriteMarker['marker']> = Extract<WriteMarker, { readonly marker: Name }>;
type ListChange<Item> = {
  readonly marker: 'arrayUnion' | 'arrayRemove';
  readonly values: readonly Item[];
};

/** What may be written where such a value stands. */
type Written<Value> =
  | Value
  | (Value extends number ? Marker<'increment'> : never)
  | (Value extends Timestamp ? Marker<'serverTime'> : never)
  | (Value extends readonly (infer Item)[] ? ListChange<Item> : never)
  | (undefined extends Value ? Marker<'deleteField'> : never);

type Inside<Value> = [Exclude<Value, Plain>] extends [never]
  ? Written<Value>
  :
      | ChangeTree<Exclude<Value, Plain>>
      | Whole<Exclude<Value, Plain>>
      | (undefined extends Value ? Marker<'deleteField'> : never);

export type ChangeTree<Stored> =
  IsById<Stored> extends true
    ? { readonly [Id in keyof Stored]: Inside<Stored[Id] | undefined> }
    : { readonly [Key in keyof Stored]?: Inside<Stored[Key]> };

/**
 * What an update changes: `{ status: 'blocked', gameSettings: { chatMuteSettings: { [playerId]: false } } }`.
 * A map changes only what it names; `whole` puts one in place of the stored one. What is undefined stays.
 */
export type FieldChanges<Stored> = IsAny<Stored> extends true ? readonly FieldChange[] : ChangeTree<Stored>;

class Whole<Map> {
  constructor(readonly map: Map) {}
}
export const whole = <Map extends object>(map: Map): Whole<Map> => new Whole(map);

/** The same, field by field, as it goes over the line. */
export function fieldChanges(changes: readonly FieldChange[] | object): readonly FieldChange[] {
  return Array.isArray(changes) ? changes : changesIn(changes as StoredMap, []);
}

function changesIn(tree: StoredMap, path: readonly string[]): FieldChange[] {
  return Object.entries(tree).flatMap(([key, value]: [string, StoredValue | Whole<WriteMap> | undefined]) => {
    const at = [...path, key];
    if (value === undefined) return [];
    if (value instanceof Whole) return [[at, value.map]];
    return isStoredMap(value) && !isMarker(value) ? changesIn(value, at) : [[at, value]];
  });
}
