import { ArrayValue, MapValue, Value } from '@firestore-emulator/proto/dist/google/firestore/v1/document.js';
import { NullValue } from '@firestore-emulator/proto/dist/google/protobuf/struct.js';
import { Timestamp as ProtoTime } from '@firestore-emulator/proto/dist/google/protobuf/timestamp.js';
import type { StoredMap, StoredValue } from '../../../src/backend/Documents';
import { Timestamp } from '../../../src/backend/Timestamp';

/** Converts a stored value to the hosted service's format. */
function toProto(value: StoredValue): Value {
  if (value === null) return new Value({ null_value: NullValue.NULL_VALUE });
  if (typeof value === 'boolean') return new Value({ boolean_value: value });
  if (typeof value === 'string') return new Value({ string_value: value });
  if (typeof value === 'number') {
    return new Value(Number.isInteger(value) ? { integer_value: value } : { double_value: value });
  }
  if (value instanceof Timestamp) return new Value({ timestamp_value: toProtoTime(value) });
  if (Array.isArray(value)) {
    return new Value({ array_value: new ArrayValue({ values: value.map(toProto) }) });
  }
  if ('serialize' in value) return value as unknown as Value;
  return new Value({ map_value: new MapValue({ fields: toFields(value) }) });
}

export const toFields = (map: StoredMap): Map<string, Value> =>
  new Map(Object.entries(map).map(([key, value]) => [key, toProto(value)]));

/** The service stores times in microseconds. */
export const toProtoTime = ({ seconds, nanoseconds }: Timestamp): ProtoTime =>
  new ProtoTime({ seconds, nanos: nanoseconds - (nanoseconds % 1000) });

export function fromProto(value: Value): StoredValue {
  if (value.has_boolean_value) return value.boolean_value;
  if (value.has_integer_value) return value.integer_value;
  if (value.has_double_value) return value.double_value;
  if (value.has_string_value) return value.string_value;
  if (value.has_timestamp_value) {
    return new Timestamp(value.timestamp_value.seconds, value.timestamp_value.nanos);
  }
  if (value.has_array_value) return value.array_value.values.map(fromProto);
  if (value.has_map_value) return fromFields(value.map_value.fields);
  // Documents are compared by their id, the last part of their name.
  if (value.has_reference_value) return value.reference_value.split('/').at(-1)!;
  // Values of other types are stored unchanged.
  return value.has_null_value ? null : (value as unknown as StoredValue);
}

export const fromFields = (fields: Map<string, Value>): StoredMap =>
  Object.fromEntries([...fields].map(([key, value]) => [key, fromProto(value)]));

/** Splits a path such as "a.`x.y`.z" into its keys. */
export const fieldPath = (text: string): string[] =>
  [...text.matchAll(/`((?:[^`\\]|\\.)*)`|[^.`]+/g)].map(([plain, quoted]) =>
    quoted === undefined ? plain : quoted.replace(/\\(.)/g, '$1'),
  );
