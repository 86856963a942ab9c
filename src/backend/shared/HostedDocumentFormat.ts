import { BackendError } from '../BackendError';
import type { StoredMap, StoredValue } from '../Documents';
import { Timestamp } from '../Timestamp';
import { isStoredMap, sameValue, valueAt } from './values';

/** The project keeps no list directly inside a list; there it lies in a map that has only this key. */
const innerList = '[]';
/** Every document carries its version, for the project doesn't tell phones when one was changed. */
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

/** Such a map would come back as a list, which nobody has checked. */
function checkNames(map: StoredMap): void {
  if (Object.hasOwn(map, innerList)) throw new BackendError('invalid-argument', 'No field has this name');
}

/** How documents lie in a hosted project, the same for the game and for the project's own functions. */
export class HostedDocumentFormat {
  /** Each has a class of its own for times. */
  constructor(private readonly Time: new (seconds: number, nanoseconds: number) => HostedTime) {}

  write({ version, data }: Versioned): Record<string, unknown> {
    return { ...this.writeMap(data), [versionKey]: version };
  }

  /**
   * The fields that differ, each with what is to lie there now; undefined for those that are gone. All else stays as
   * it is, also what the game cannot read.
   */
  writeChanges(before: StoredMap, { version, data }: Versioned): FieldToWrite[] {
    const changes = this.changedFields(before, data, []).filter(([[key]]) => key !== versionKey);
    return [...changes, [[versionKey], version]];
  }

  read(stored: object, place: string): Versioned {
    const { [versionKey]: version, ...data } = this.readMap(stored, place);
    // Somebody may have made it by hand.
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

  /** A value of a kind that the game doesn't know counts as absent, so that the rest of its document is of use. */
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
