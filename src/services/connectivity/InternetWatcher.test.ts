import { BehaviorSubject } from 'rxjs';
import { afterEach, expect, it, vi } from 'vitest';
import { InternetWatcher } from './InternetWatcher';

afterEach(() => vi.unstubAllGlobals());

it('believes a working line when the question gets no answer in time, and a refusal at once', async () => {
  const line = new BehaviorSubject(true);
  const watcher = new InternetWatcher(line);
  const isConnected = async (answer: () => Promise<unknown>) => {
    vi.stubGlobal('fetch', answer);
    await watcher.checkInternet();
    return watcher.connected;
  };
  const refused = () => Promise.reject(new TypeError('Failed to fetch'));
  expect(await isConnected(refused)).toBe(false);
  expect(await isConnected(() => Promise.resolve())).toBe(true);
  vi.spyOn(AbortSignal, 'timeout').mockReturnValue(AbortSignal.abort());
  expect(await isConnected(refused)).toBe(true);
  line.next(false);
  expect(await isConnected(refused)).toBe(false);
  watcher.close();
  vi.restoreAllMocks();
});
