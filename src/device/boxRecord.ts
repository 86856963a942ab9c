import { Timestamp } from '../backend/Timestamp';

export type FieldValue =
  | { readonly kind: 'text'; readonly value: string | null }
  | { readonly kind: 'time'; readonly value: Timestamp | null }
  | { readonly kind: 'boolean'; readonly value: boolean | null }
  | { readonly kind: 'integer'; readonly value: number | null };

/** First byte of a stored value: its type. */
const code = { none: 0, boolean: 1, integer: 2, time: 3, text: 4 } as const;

/** Returns the number of fields in one byte, then each field's number and value. */
export function writeFields(fields: readonly FieldValue[]): Uint8Array {
  const parts = fields.flatMap((field, number) => [Uint8Array.of(number), writeValue(field)]);
  const bytes = new Uint8Array(1 + parts.reduce((length, part) => length + part.length, 0));
  bytes[0] = fields.length;
  let at = 1;
  for (const part of parts) {
    bytes.set(part, at);
    at += part.length;
  }
  return bytes;
}

/** If a field's number is repeated, its last value counts. */
export function readFields(bytes: Uint8Array): Map<number, FieldValue> {
  const reader = new Reader(bytes);
  const fields = new Map<number, FieldValue>();
  for (let left = reader.byte(); left > 0; left--) fields.set(reader.byte(), readValue(reader));
  return fields;
}

function writeValue(field: FieldValue): Uint8Array {
  if (field.value === null) return Uint8Array.of(code.none);
  switch (field.kind) {
    case 'boolean':
      return Uint8Array.of(code.boolean, field.value ? 1 : 0);
    case 'integer':
      return withNumbers(code.integer, [field.value]);
    case 'time':
      return withNumbers(code.time, [field.value.seconds, field.value.nanoseconds]);
    case 'text': {
      const text = new TextEncoder().encode(field.value);
      const head = withNumbers(code.text, [text.length]);
      const bytes = new Uint8Array(head.length + text.length);
      bytes.set(head);
      bytes.set(text, head.length);
      return bytes;
    }
  }
}

function withNumbers(first: number, numbers: readonly number[]): Uint8Array {
  const bytes = new Uint8Array(1 + numbers.length * 8);
  const view = new DataView(bytes.buffer);
  view.setUint8(0, first);
  numbers.forEach((number, index) => {
    view.setFloat64(1 + index * 8, number);
  });
  return bytes;
}

function readValue(reader: Reader): FieldValue {
  const kind = reader.byte();
  switch (kind) {
    case code.none:
      return { kind: 'text', value: null };
    case code.boolean:
      return { kind: 'boolean', value: reader.byte() === 1 };
    case code.integer:
      return { kind: 'integer', value: reader.number() };
    case code.time:
      return { kind: 'time', value: new Timestamp(reader.number(), reader.number()) };
    case code.text:
      return { kind: 'text', value: new TextDecoder().decode(reader.take(reader.number())) };
    default:
      throw new Error(`Unknown kind of value ${kind}`);
  }
}

class Reader {
  private at = 0;
  constructor(private readonly bytes: Uint8Array) {}

  take(length: number): Uint8Array {
    const end = this.at + length;
    if (!(length >= 0) || end > this.bytes.length) throw new Error('Not enough bytes available.');
    const taken = this.bytes.subarray(this.at, end);
    this.at = end;
    return taken;
  }

  byte(): number {
    return this.take(1)[0] as number;
  }

  number(): number {
    const { buffer, byteOffset, length } = this.take(8);
    return new DataView(buffer, byteOffset, length).getFloat64(0);
  }
}
