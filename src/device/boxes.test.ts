import { expect, test } from 'vitest';
import { Timestamp } from '../backend/Timestamp';
import { decode, encode, recordAdapters } from './boxes';

test('records come back as they were, with optional fields left out', () => {
  const log = { id: 'gäme', lastRead: 'm1', readTime: new Timestamp(1_700_000_000, 123_456_000) };
  expect(decode(recordAdapters.chat_log, encode(recordAdapters.chat_log, log))).toEqual(log);
  const progress = { started: true, levelMarker: -1, replayPosition: 0, isExtended: true };
  expect(decode(recordAdapters.__guessRushEvent, encode(recordAdapters.__guessRushEvent, progress))).toEqual(
    progress,
  );
});

test('a record that is cut off or lacks a required field is refused', () => {
  const bytes = encode(recordAdapters.__guessRushEvent, { started: false, levelMarker: 3 });
  expect(() => decode(recordAdapters.__guessRushEvent, bytes.subarray(0, -1))).toThrow(
    'Not enough bytes available.',
  );
  expect(() => decode(recordAdapters.__guessRushEvent, Uint8Array.of(0))).toThrow('started');
  expect(() => decode(recordAdapters.chat_log, bytes)).toThrow();
});
