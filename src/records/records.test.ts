import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Timestamp } from '../backend/Timestamp';
import { eventTypes, groupChatMessageTypes, retentionCohorts } from './enumerations';
import { Result } from './Result';
import { decodeStoredEnum } from './storedEnum';
import { dateFromJson, isoText, parseTimestamp, ServerTimestampConverter, timeFromIsoText } from './times';

const now = Timestamp.fromMillis(1_800_000_000_000);
beforeEach(() => vi.useFakeTimers({ now: now.toMillis() }));
afterEach(() => vi.useRealTimers());

test('times are read in several formats, and anything else counts as now', () => {
  const stored = new Timestamp(1_700_000_000, 123_456_000);
  const cases: [value: Parameters<typeof dateFromJson>[0], parsed: Timestamp, fromJson: Timestamp][] = [
    [stored, stored, stored],
    [{ _seconds: 1_700_000_000, _nanoseconds: 500 }, new Timestamp(1_700_000_000), now],
    [1_700_000_000_250, Timestamp.fromMillis(1_700_000_000_250), now],
    ['2023-11-14T22:13:20.123456Z', now, stored],
    ['2023-11-15T00:13:20+02:00', now, new Timestamp(1_700_000_000)],
    ['2023-11-14T18:43:20-03:30', now, new Timestamp(1_700_000_000)],
    ['2024-03-05', now, Timestamp.fromMillis(+new Date(2024, 2, 5))],
    ['yesterday', now, now],
    [1.5, now, now],
    [undefined, now, now],
  ];
  for (const [value, parsed, fromJson] of cases) {
    expect(parseTimestamp(value), `parseTimestamp ${JSON.stringify(value)}`).toEqual(parsed);
    expect(dateFromJson(value), `dateFromJson ${JSON.stringify(value)}`).toEqual(fromJson);
  }
  expect(() => parseTimestamp(9e15)).toThrow(RangeError);
  expect(timeFromIsoText(isoText(stored))).toEqual(stored);
});

test('a time that the backend sets is never written with the device’s clock', () => {
  expect(ServerTimestampConverter.write(new Timestamp(1))).toEqual({ marker: 'serverTime' });
  expect(ServerTimestampConverter.write(undefined)).toBeNull();
});

test('stored enumerations are read by their stored form only', () => {
  expect(decodeStoredEnum(retentionCohorts, 'new')).toBe('newPlayer');
  expect(decodeStoredEnum(eventTypes, 'guess_word')).toBe('guessWord');
  expect(decodeStoredEnum(groupChatMessageTypes, 10)).toBe('drawingSent');
  expect(() => decodeStoredEnum(retentionCohorts, 'newPlayer')).toThrow(
    '`newPlayer` is not one of the supported values: undefined, new, returning, current, lapsed',
  );
  expect(() => decodeStoredEnum(retentionCohorts, undefined)).toThrow('A value must be provided.');
});

test('a result can be printed in logs', () => {
  expect(`${Result.error(1, 'Invalid user id', 'UserData')}`).toBe(
    'Result<UserData>.error(errorCode: 1, message: Invalid user id)',
  );
  expect(`${Result(5, 'int')}`).toBe('Result<int>(value: 5)');
});
