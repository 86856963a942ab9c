import type { FieldChange, StoredMap, StoredValue, WriteMap, WriteMarker } from './Documents';
import type { IsAny, IsMapById, LeafValue } from './FieldPath';
import { isStoredMap } from './shared/values';
import { isMarker } from './shared/writes';
import type { Timestamp } from './Timestamp';

type Marker<Name extends WriteMarker['marker']> = Extract<WriteMarker, { readonly marker: Name }>;
type ListChange<Item> = {
  readonly marker: 'arrayUnion' | 'arrayRemove';
  readonly values: readonly Item[];
};

/** Values that may be written to a field with this type. */
type NewValue<Value> =
  | Value
  | (Value extends number ? Marker<'increment'> : never)
  | (Value extends Timestamp ? Marker<'serverTime'> : never)
  | (Value extends readonly (infer Item)[] ? ListChange<Item> : never)
  | (undefined extends Value ? Marker<'deleteField'> : never);

type ChangeOf<Value> = [Exclude<Value, LeafValue>] extends [never]
  ? NewValue<Value>
  :
      | ChangeTree<Exclude<Value, LeafValue>>
      | Replacement<Exclude<Value, LeafValue>>
      | (undefined extends Value ? Marker<'deleteField'> : never);

export type ChangeTree<Stored> =
  IsMapById<Stored> extends true
    ? { readonly [Id in keyof Stored]: ChangeOf<Stored[Id] | undefined> }
    : { readonly [Key in keyof Stored]?: ChangeOf<Stored[Key]> };

/**
 * The changes of an update: `{ status: 'blocked', gameSettings: { chatMuteSettings: { [playerId]: false } } }`. A map
 * changes only the fields that it names; `replaceWith` replaces the whole stored map. Undefined fields stay as they
 * are.
 */
export type FieldChanges<Stored> =
  IsAny<Stored> extends true ? readonly FieldChange[] | object : ChangeTree<Stored>;

class Replacement<Map> {
  constructor(readonly map: Map) {}
}
export const replaceWith = <Map extends object>(map: Map): Replacement<Map> => new Replacement(map);

/** Returns the changes field by field, the format of the connection. */
export function fieldChanges(changes: readonly FieldChange[] | object): readonly FieldChange[] {
  return Array.isArray(changes) ? changes : changesIn(changes as StoredMap, []);
}

function changesIn(tree: StoredMap, path: readonly string[]): FieldChange[] {
  return Object.entries(tree).flatMap(
    ([key, value]: [string, StoredValue | Replacement<WriteMap> | undefined]) => {
      const at = [...path, key];
      if (value === undefined) return [];
      if (value instanceof Replacement) return [[at, value.map]];
      return isStoredMap(value) && !isMarker(value) ? changesIn(value, at) : [[at, value]];
    },
  );
}
