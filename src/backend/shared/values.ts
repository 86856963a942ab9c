import { BackendError } from '../BackendError';
import type { StoredMap, StoredValue } from '../Documents';
import { Timestamp } from '../Timestamp';

/** Stored values as text, on the connection and on disk: JSON, with times as `{"__time__": [s, ns]}`. */
const timeKey = '__time__';
/** The largest time that a `Date` can hold. Later ones couldn't be used. */
const furthestSecond = 8.64e12;

export function toText(value: unknown): string {
  return JSON.stringify(value, (_key, part: unknown) => {
    if (part instanceof Timestamp) {
      checkTime(part.seconds, part.nanoseconds);
      return { [timeKey]: [part.seconds, part.nanoseconds] };
    }
    if (typeof part === 'number' && !Number.isFinite(part)) {
      throw new BackendError('invalid-argument', 'A number that is not finite cannot be stored');
    }
    return part;
  });
}

export function fromText(text: string): unknown {
  const value: unknown = JSON.parse(text);
  return text.includes(timeKey) ? withTimes(value) : value;
}

/** Much faster than a reviver function for `JSON.parse`. */
function withTimes(value: unknown): unknown {
  if (typeof value !== 'object' || value === null) return value;
  if (!Array.isArray(value) && Object.hasOwn(value, timeKey)) {
    const time = (value as Record<string, unknown>)[timeKey];
    const [seconds, nanoseconds] = Array.isArray(time) ? time : [];
    checkTime(seconds, nanoseconds);
    return new Timestamp(seconds, nanoseconds);
  }
  const holder = value as Record<string, unknown>;
  for (const key of Object.keys(holder)) {
    const part = holder[key];
    const read = withTimes(part);
    // Assigning this key would change the prototype of the map.
    if (read !== part && key !== '__proto__') holder[key] = read;
  }
  return value;
}

function checkTime(seconds: number, nanoseconds: number): void {
  const isInReach = Number.isInteger(seconds) && Math.abs(seconds) <= furthestSecond;
  if (!isInReach || !Number.isInteger(nanoseconds) || nanoseconds < 0 || nanoseconds >= 1e9) {
    throw new BackendError('invalid-argument', 'A malformed time');
  }
}

function isPlainMap(value: unknown): value is Record<string, unknown> {
  return typeof value === 'object' && value !== null && !Array.isArray(value);
}

export function isStoredMap(value: unknown): value is StoredMap {
  return isPlainMap(value) && !(value instanceof Timestamp);
}

/** Returns the value at a path of keys; undefined if a key is missing. */
export function valueAt(map: StoredMap, path: readonly string[]): StoredValue | undefined {
  let value: StoredValue | undefined = map;
  for (const key of path) {
    if (!isStoredMap(value) || !Object.hasOwn(value, key)) return undefined;
    value = value[key];
  }
  return value;
}

function rank(value: StoredValue): number {
  if (value === null) return 0;
  if (typeof value === 'boolean') return 1;
  if (typeof value === 'number') return 2;
  if (value instanceof Timestamp) return 3;
  if (typeof value === 'string') return 4;
  return Array.isArray(value) ? 5 : 6;
}

export function sameKind(a: StoredValue, b: StoredValue): boolean {
  return rank(a) === rank(b);
}

/** Sorts values of all types: null, booleans, numbers, times, texts, lists, maps. */
export function compareValues(a: StoredValue, b: StoredValue): number {
  if (a === b) return 0;
  const ranks = rank(a) - rank(b);
  if (ranks !== 0) return ranks;
  if (typeof a === 'string') return compareText(a, b as string);
  if (typeof a === 'number' || typeof a === 'boolean') return Number(a) - Number(b);
  if (a instanceof Timestamp) return a.compare(b as Timestamp);
  if (Array.isArray(a)) return compareLists(a, b as StoredValue[]);
  return compareLists(entriesOf(a as StoredMap), entriesOf(b as StoredMap));
}

export function sameValue(a: StoredValue | undefined, b: StoredValue | undefined): boolean {
  if (a === b) return true;
  return a !== undefined && b !== undefined && compareValues(a, b) === 0;
}

/** A set that compares lists, maps and times by content, like `sameValue`. */
export class ValueSet {
  private readonly plain = new Set<StoredValue>();
  private readonly texts = new Set<string>();

  constructor(values: readonly StoredValue[]) {
    for (const value of values) this.add(value);
  }

  has(value: StoredValue): boolean {
    return isPlain(value) ? this.plain.has(value) : this.texts.has(toText(inOrder(value)));
  }

  /** Returns true if the value is new. */
  add(value: StoredValue): boolean {
    const size = this.plain.size + this.texts.size;
    if (isPlain(value)) this.plain.add(value);
    else this.texts.add(toText(inOrder(value)));
    return this.plain.size + this.texts.size > size;
  }
}

const isPlain = (value: StoredValue) => typeof value !== 'object' || value === null;

/** Sorts the keys of all maps, so that equal values have the same text. */
function inOrder(value: StoredValue): StoredValue {
  if (Array.isArray(value)) return value.map(inOrder);
  if (!isStoredMap(value)) return value;
  const keys = Object.keys(value).sort();
  return Object.fromEntries(keys.map((key) => [key, inOrder(value[key]!)]));
}

/** Compares by code point, like the database's index. Plain `<` would sort some emoji differently. */
function compareText(a: string, b: string): number {
  const length = Math.min(a.length, b.length);
  for (let at = 0; at < length; at++) {
    const left = a.charCodeAt(at);
    const right = b.charCodeAt(at);
    if (left === right) continue;
    const surrogates = Number(isSurrogate(left)) - Number(isSurrogate(right));
    return surrogates || left - right;
  }
  return a.length - b.length;
}

const isSurrogate = (unit: number) => unit >= 0xd800 && unit < 0xe000;

function compareLists(a: readonly StoredValue[], b: readonly StoredValue[]): number {
  const length = Math.min(a.length, b.length);
  for (let at = 0; at < length; at++) {
    const order = compareValues(a[at]!, b[at]!);
    if (order !== 0) return order;
  }
  return a.length - b.length;
}

function entriesOf(map: StoredMap): StoredValue[] {
  return Object.keys(map)
    .sort(compareText)
    .flatMap((key) => (map[key] === undefined ? [] : [key, map[key]]));
}
