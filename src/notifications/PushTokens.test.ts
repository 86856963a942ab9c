import { BehaviorSubject } from 'rxjs';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { expectLog } from '../../server/testing/expectLog';
import type { PermissionStatus } from '../backend/Backend';
import type { PreferenceStore } from '../registry/contracts/PreferenceStore';
import { PushTokens } from './PushTokens';

const day = 24 * 3_600_000;
const kept = new Map<string, unknown>();
const set = async (key: string, value: unknown) => kept.set(key, value) === kept;
const get = (key: string) => kept.get(key);
const preferences = {
  readPreferenceString: get,
  prefGetInt: get,
  setStringPreference: set,
  prefSetInt: set,
} as unknown as PreferenceStore;
const call = vi.fn(async (_: string, _data?: unknown): Promise<unknown> => '{"success": true}');
let token: string | undefined = 'one';
const deleteToken = vi.fn(async () => {});
const permission = new BehaviorSubject<PermissionStatus>('granted');

/** Signs a player in for a while. Returns how many requests the backend has received by then. */
async function visit(playerId: string, milliseconds = 0): Promise<number> {
  const messages = { token: async () => token, deleteToken } as never;
  const tokens = new PushTokens({
    playerId,
    backend: { messages, functions: { call } },
    preferences,
    analytics: { setPushToken: () => {} },
    permission,
  });
  await vi.advanceTimersByTimeAsync(milliseconds);
  tokens.close();
  return call.mock.calls.length;
}

beforeEach(() => void vi.useFakeTimers({ now: 10 * day }));
afterEach(() => void vi.useRealTimers());

test('a token is sent if it is new, was another player’s or is a week old', async () => {
  expect(await visit('ada')).toBe(1);
  expect(await visit('ada')).toBe(1);
  expect(await visit('bob')).toBe(2);
  token = 'two';
  expect(await visit('bob')).toBe(3);
  vi.advanceTimersByTime(8 * day);
  expect(await visit('bob')).toBe(4);
  const devices = call.mock.calls.map(([, data]) => (data as { deviceId: string }).deviceId);
  expect(new Set(devices).size).toBe(1);
});

test("a player who signs in at once gets a new token, not the former player's", async () => {
  deleteToken.mockImplementationOnce(async () => {
    await new Promise((resolve) => setTimeout(resolve, 500));
    token = 'fresh';
  });
  await visit('max');
  call.mockClear();
  await visit('mia', 1000);
  expect(call.mock.calls).toMatchObject([['updateToken', { token: 'fresh' }]]);
});

test('the token is sent as soon as the player allows notifications', async () => {
  call.mockClear();
  token = undefined;
  permission.next('undetermined');
  const visited = visit('flo', 1000);
  token = 'three';
  permission.next('granted');
  expect(await visited).toBe(1);
});

test('a refused token is retried less and less often, until the sign-out, which ends the token', async () => {
  expectLog('warn', 'The phone cannot be registered for notifications');
  call.mockClear();
  deleteToken.mockClear();
  call.mockResolvedValueOnce('{}').mockRejectedValue(new Error('No line'));
  expect(await visit('eve', 20_000)).toBe(2);
  expect(deleteToken).toHaveBeenCalledOnce();
  vi.advanceTimersByTime(day);
  expect(call).toHaveBeenCalledTimes(2);
});
