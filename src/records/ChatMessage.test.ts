import { expect, test } from 'vitest';
import type { StoredMap } from '../backend/Documents';
import { Timestamp } from '../backend/Timestamp';
import { type ChatMessage, chatMessageToJson, readChatMessage } from './ChatMessage';

const base = { senderId: 'ada', time: new Timestamp(1_700_000_000, 123_456_000) };
const stored = (message: ChatMessage) => chatMessageToJson(message) as StoredMap;

test('messages of every kind come back as they were written', () => {
  const messages: ChatMessage[] = [
    { ...base, type: 'text', text: 'Hi!', replyToId: 'm1', reactions: { bo: '👏' } },
    { ...base, type: 'drawing', drawingKey: 'd1', likes: { bo: 'm2' } },
    { ...base, type: 'guessed', drawingKey: 'd1', guessed: true },
  ];
  for (const message of messages) expect(readChatMessage(stored(message))).toEqual(message);
});

test('missing fields are stored as null, so that queries can find them', () => {
  expect(Object.entries(stored({ ...base, type: 'text', text: 'Hi!' }))).toEqual([
    ['m_type', 0],
    ['m_from', 'ada'],
    ['m_time', base.time],
    ['reactions', null],
    ['m_text', 'Hi!'],
    ['m_reply', null],
  ]);
});

test('refuses documents that aren’t a known message', () => {
  const text = stored({ ...base, type: 'text', text: 'Hi!' });
  expect(readChatMessage(undefined)).toMatchObject({ type: 'unknown', senderId: '' });
  expect(readChatMessage({ ...text, m_type: -1 })).toMatchObject({ type: 'unknown', senderId: '' });
  const { m_guessed: _, ...old } = stored({ ...base, type: 'guessed', drawingKey: 'd', guessed: true });
  expect(readChatMessage(old)).toMatchObject({ guessed: false });
  const faults: StoredMap[] = [
    { m_type: 7 },
    { m_type: null },
    { m_text: null },
    { m_from: 3 },
    { m_time: null },
  ];
  for (const fault of faults) {
    expect(() => readChatMessage({ ...text, ...fault })).toThrow(TypeError);
  }
});
