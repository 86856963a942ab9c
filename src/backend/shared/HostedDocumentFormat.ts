import { BackendError } from '../BackendError';
import type { StoredMap, StoredValue } from '../Documents';
import { Timestamp } from '../Timestamp';
import { isStoredMap, sameValue, valueAt } from './values';

/** Key of a map that stands for a list inside a list, which the project can't store directly. */
const innerList = '[]';
/** Field with the document's version, since the project doesn't tell phones when a document was changed. */
const versionKey = '#';

interface HostedTime {
  readonly seconds: number;
  readonly nanoseconds: number;
}

export interface Versioned {
  readonly version: number;
  readonly data: StoredMap;
}

type FieldToWrite = readonly [path: readonly string[], value: unknown];

/** Refuses maps that would be read back as a list, since nothing has checked them as one. */
function checkNames(map: StoredMap): void {
  if (Object.hasOwn(map, innerList)) throw new BackendError('invalid-argument', 'No field has this name');
}

/** The format of documents in a hosted project, shared by the game and the project's functions. */
export class HostedDocumentFormat {
  /** The time class of the client library, which differs between game and functions. */
  constructor(private readonly Time: new (seconds: number, nanoseconds: number) => HostedTime) {}

  write({ version, data }: Versioned): Record<string, unknown> {
    return { ...this.writeMap(data), [versionKey]: version };
  }

  /**
   * Returns the changed fields with their new values; undefined for deleted ones. All others stay as they are,
   * including those that the game can't read.
   */
  writeChanges(before: StoredMap, { version, data }: Versioned): FieldToWrite[] {
    const changes = this.changedFields(before, data, []).filter(([[key]]) => key !== versionKey);
    return [...changes, [[versionKey], version]];
  }

  read(stored: object, place: string): Versioned {
    const { [versionKey]: version, ...data } = this.readMap(stored, place);
    // Documents that were created by hand have no version.
    return { version: typeof version === 'number' ? version : 1, data };
  }

  writeValue(value: StoredValue): unknown {
    if (value instanceof Timestamp) return new this.Time(value.seconds, value.nanoseconds);
    if (Array.isArray(value)) return value.map((item) => this.writeItem(item));
    if (typeof value === 'object' && value !== null) return this.writeMap(value);
    if (typeof value === 'number' && !Number.isFinite(value)) {
      throw new BackendError('invalid-argument', 'A number that is not finite cannot be stored');
    }
    return value;
  }

  private changedFields(before: StoredMap, now: StoredMap, above: readonly string[]): FieldToWrite[] {
    checkNames(now);
    return [...new Set([...Object.keys(before), ...Object.keys(now)])].flatMap((key): FieldToWrite[] => {
      const [old, value] = [valueAt(before, [key]), valueAt(now, [key])];
      const path = [...above, key];
      if (sameValue(old, value)) return [];
      if (isStoredMap(old) && isStoredMap(value)) return this.changedFields(old, value, path);
      return [[path, value === undefined ? undefined : this.writeValue(value)]];
    });
  }

  private writeMap(map: StoredMap): Record<string, unknown> {
    checkNames(map);
    return Object.fromEntries(Object.entries(map).map(([key, value]) => [key, this.writeValue(value)]));
  }

  private writeItem(item: StoredValue): unknown {
    return Array.isArray(item)
      ? { [innerList]: item.map((inner) => this.writeItem(inner)) }
      : this.writeValue(item);
  }

  /** Leaves out values of unknown types, so that the rest of the document can be used. */
  private readMap(map: object, place: string): StoredMap {
    return Object.fromEntries(
      Object.entries(map).flatMap(([key, value]) => {
        const known = this.readValue(value, `${place}.${key}`);
        return known === undefined ? [] : [[key, known]];
      }),
    );
  }

  private readValue(value: unknown, place: string): StoredValue | undefined {
    const isPlain = ['string', 'boolean'].includes(typeof value) || Number.isFinite(value);
    if (value === null || isPlain) return value as StoredValue;
    if (value instanceof this.Time) return new Timestamp(value.seconds, value.nanoseconds);
    if (Array.isArray(value)) {
      return value.map((item) => this.readValue(item, place)).filter((item) => item !== undefined);
    }
    if (typeof value === 'object' && [Object.prototype, null].includes(Object.getPrototypeOf(value))) {
      const map = this.readMap(value, place);
      return Object.keys(map).length === 1 && Array.isArray(map[innerList]) ? map[innerList] : map;
    }
    console.warn(`${place} holds a value of a kind that the game does not know`);
    return undefined;
  }
}
