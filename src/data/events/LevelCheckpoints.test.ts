import { expect, test } from 'vitest';
import type { Box, EventProgress } from '../../device/boxes';
import type { EventEntry } from '../../records/events/EventRecord';
import { LevelCheckpoints } from './LevelCheckpoints';

const level = 1;
const entry = {
  event: { id: 'rush', type: 'guessWord', data: { levels: [{ timeout: 60 }, { timeout: 40 }] } },
  progress: { level },
} as unknown as EventEntry;

test.each([
  ['with the time that was left', { levelMarker: level, timerSeconds: 20 }, 20],
  ['with at least three seconds', { levelMarker: level, timerSeconds: 1 }, 3],
  ['with no time if it was up', { levelMarker: level, timerSeconds: 0 }, 0],
  ['from the start if the checkpoint is for another level', { levelMarker: 0, timerSeconds: 20 }, 40],
])('a level continues %s', async (_, kept, secondsLeft) => {
  const box = { get: async () => ({ started: true, ...kept }) } as unknown as Box<EventProgress>;
  const preferences = { prefGetBool: () => true, prefSetBool: async () => true };
  expect(await new LevelCheckpoints('ada', box, preferences).find(entry)).toMatchObject({ secondsLeft });
});

test('the introduction comes again until a level was started, and not in the next event', async () => {
  const kept = new Map<string, unknown>();
  const keep = async (key: string, value: unknown) => void kept.set(key, value);
  const box = { get: async (key: string) => kept.get(key), put: keep } as unknown as Box<EventProgress>;
  const preferences = { prefGetBool: (key: string) => kept.has(key), prefSetBool: keep };
  const checkpoints = new LevelCheckpoints('ada', box, preferences as never);
  const find = (id: string) =>
    checkpoints.find({ event: { ...entry.event, id }, progress: { level: 0 } } as unknown as EventEntry);
  expect([await find('rush'), await find('rush')]).toMatchObject([{ isNew: true }, { isNew: true }]);
  await checkpoints.keep('rush', await find('rush'));
  expect([await find('rush'), await find('next')]).toMatchObject([{ isNew: false }, { isNew: false }]);
});
