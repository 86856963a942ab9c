import { BehaviorSubject } from 'rxjs';
import { afterEach, expect, it, vi } from 'vitest';
import { InternetWatcher } from './InternetWatcher';

afterEach(() => vi.unstubAllGlobals());

it('relies on the backend’s connection after a timeout, but not after a failed request', async () => {
  const connection = new BehaviorSubject(true);
  const watcher = new InternetWatcher(connection);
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
  connection.next(false);
  expect(await isConnected(refused)).toBe(false);
  watcher.close();
  vi.restoreAllMocks();
});
