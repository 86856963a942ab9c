import { expect, test, vi } from 'vitest';
import { expectLog } from '../../../server/testing/expectLog';
import { BackendError } from '../../backend/BackendError';
import { minute, second } from '../../state/durations';
import { delayMilliseconds } from '../../state/waits';
import { FileStorage } from './FileStorage';
import { latestAddress } from './latestAddress';

const [old, newer] = [new Uint8Array(1), new Uint8Array(2)];

test('a picture waits for the connection, but neither replaces a newer one nor insists when it is refused', async () => {
  vi.useFakeTimers();
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const stored: Uint8Array[] = [];
  let trouble: 'unavailable' | 'permission-denied' | undefined = 'unavailable';
  const storage = new FileStorage({
    upload: async (_path, bytes) => {
      if (trouble) throw new BackendError(trouble, '');
      if (bytes === old) await delayMilliseconds(second);
      stored.push(bytes);
    },
    downloadUrl: async () => '',
  });
  expect(await storage.uploadPng('photo', old)).toBe(false);
  const uploads = [storage.uploadPng('photo', old, minute), storage.uploadPng('photo', newer, minute)];
  await vi.advanceTimersByTimeAsync(5000);
  trouble = undefined;
  await vi.advanceTimersByTimeAsync(10_000);
  expect(await Promise.all(uploads)).toEqual([true, true]);
  expect(stored).toEqual([newer]);
  const onItsWay = storage.uploadPng('photo', old);
  await vi.advanceTimersByTimeAsync(100);
  const last = storage.uploadPng('photo', newer);
  await vi.advanceTimersByTimeAsync(5000);
  expect(await Promise.all([onItsWay, last])).toEqual([true, true]);
  expect(stored).toEqual([newer, old, newer]);
  trouble = 'permission-denied';
  expect(await storage.uploadPng('photo', old, minute)).toBe(false);
  vi.useRealTimers();
});

test("a photo shows once its address can be read, however long that takes, and '' stands for a missing one", async () => {
  vi.useFakeTimers();
  const trouble = new BackendError('unavailable', '');
  let answer: string | BackendError = trouble;
  const downloadUrl = async () => {
    if (typeof answer === 'string') return answer;
    throw answer;
  };
  const storage = new FileStorage({ upload: async () => {}, downloadUrl });
  const shown: string[] = [];
  const look = () => latestAddress(storage, 'photo').subscribe((address) => shown.push(address));
  look();
  await vi.advanceTimersByTimeAsync(5 * minute);
  answer = 'https://photo';
  await vi.advanceTimersByTimeAsync(minute);
  answer = new BackendError('not-found', '');
  expectLog('warn', 'There is no picture at photo');
  look();
  await vi.advanceTimersByTimeAsync(0);
  expect(shown).toEqual(['https://photo', '']);
  vi.useRealTimers();
});
