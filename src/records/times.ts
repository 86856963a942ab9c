import type { WriteValue } from '../backend/Documents';
import { serverTime } from '../backend/Documents';
import { Timestamp } from '../backend/Timestamp';

const furthestMillis = 8_640_000_000_000_000;

function atMillis(milliseconds: number): Timestamp {
  if (!(Math.abs(milliseconds) <= furthestMillis)) {
    throw new RangeError(`${milliseconds} ms lie outside the range of times`);
  }
  return Timestamp.fromMillis(milliseconds);
}

function secondsEntry(value: unknown): unknown {
  return typeof value === 'object' && value !== null && '_seconds' in value ? value._seconds : undefined;
}

/**
 * Reads a time that the backend sets: a timestamp, its JSON form with "_seconds", or milliseconds. Anything else
 * counts as now, as does a missing value.
 */
export function parseTimestamp(value: unknown): Timestamp {
  if (value instanceof Timestamp) return value;
  if (Number.isInteger(value)) return atMillis(value as number);
  const seconds = secondsEntry(value);
  if (seconds === undefined) return Timestamp.now();
  if (!Number.isInteger(seconds)) throw new TypeError('"_seconds" must be an integer');
  return atMillis((seconds as number) * 1000);
}

/** Reads a time that the app sets: a timestamp or ISO 8601 text. Anything else counts as now. */
export function dateFromJson(value: unknown): Timestamp {
  if (value instanceof Timestamp) return value;
  return (typeof value === 'string' && timeFromIsoText(value)) || Timestamp.now();
}

const isoPattern =
  /^([+-]?\d{4,6})-?(\d\d)-?(\d\d)(?:[T ](\d\d)(?::?(\d\d)(?::?(\d\d)(?:[.,](\d{1,9})\d*)?)?)?)?\s*(Z|z|[+-]\d\d(?::?\d\d)?)?$/;

/** Returns undefined if the text isn't a date. A time without a time zone is local. Microseconds are preserved. */
export function timeFromIsoText(text: string): Timestamp | undefined {
  const found = isoPattern.exec(text.trim());
  if (!found) return undefined;
  const [year, month, day, hour, minute, second] = found.slice(1, 7).map((part) => Number(part ?? 0)) as [
    number,
    number,
    number,
    number,
    number,
    number,
  ];
  const zone = found[8];
  const date = new Date(0);
  if (zone) {
    date.setUTCFullYear(year, month - 1, day);
    date.setUTCHours(hour, minute, second);
  } else {
    date.setFullYear(year, month - 1, day);
    date.setHours(hour, minute, second, 0);
  }
  if (Number.isNaN(date.getTime())) return undefined;
  const nanoseconds = Number((found[7] ?? '').padEnd(9, '0'));
  return new Timestamp(date.getTime() / 1000 - zoneSeconds(zone), nanoseconds);
}

function zoneSeconds(zone: string | undefined): number {
  if (!zone || zone === 'Z' || zone === 'z') return 0;
  const digits = zone.slice(1).replace(':', '');
  const seconds = Number(digits.slice(0, 2)) * 3600 + Number(digits.slice(2) || 0) * 60;
  return zone.startsWith('-') ? -seconds : seconds;
}

/** Returns the time in UTC, with microseconds if there are any. */
export function isoText(time: Timestamp): string {
  const text = new Date(time.seconds * 1000).toISOString();
  const micros = Math.floor(time.nanoseconds / 1000);
  const digits = micros.toString().padStart(6, '0');
  return `${text.slice(0, text.lastIndexOf('.'))}.${micros % 1000 ? digits : digits.slice(0, 3)}Z`;
}

/** For times that the backend sets: any time in the record is written as the backend's current time. */
export const ServerTimestampConverter = {
  read: parseTimestamp,
  write: (time: Timestamp | undefined): WriteValue => (time ? serverTime() : null),
};
