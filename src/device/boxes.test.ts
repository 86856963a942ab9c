import { expect, test } from 'vitest';
import { Timestamp } from '../backend/Timestamp';
import { decode, encode, recordAdapters } from './boxes';

test('records come back as they were, with optional fields left out', () => {
  const log = { id: 'gäme', lastRead: 'm1', readTime: new Timestamp(1_700_000_000, 123_456_000) };
  expect(decode(recordAdapters.chatLog, encode(recordAdapters.chatLog, log))).toEqual(log);
  const progress = { started: true, levelMarker: -1, replayPosition: 0, isExtended: true };
  expect(decode(recordAdapters.eventProgress, encode(recordAdapters.eventProgress, progress))).toEqual(
    progress,
  );
});

test('a record that is cut off or lacks a required field is refused', () => {
  const bytes = encode(recordAdapters.eventProgress, { started: false, levelMarker: 3 });
  expect(() => decode(recordAdapters.eventProgress, bytes.subarray(0, -1))).toThrow(
    'Not enough bytes available.',
  );
  expect(() => decode(recordAdapters.eventProgress, Uint8Array.of(0))).toThrow('started');
  expect(() => decode(recordAdapters.chatLog, bytes)).toThrow();
});
