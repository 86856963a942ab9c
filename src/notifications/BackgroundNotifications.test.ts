import { Subject } from 'rxjs';
import { afterAll, expect, test, vi } from 'vitest';
import type { PushMessage } from '../backend/Backend';
import { showNotification } from '../device/localNotifications';
import { Backend } from '../registry/contracts/Backend';
import { openPlayerScope } from '../registry/services';
import { BackgroundNotifications } from './BackgroundNotifications';

vi.mock('../device/localNotifications', () => ({ showNotification: vi.fn(async () => {}) }));
afterAll(() => vi.unstubAllGlobals());

test('a player who is away finds one notification for each game, also if the game was restarted', async () => {
  vi.stubGlobal('document', { hidden: true });
  const received = new Subject<PushMessage>();
  const messages = { received, permission: async () => 'granted' };
  openPlayerScope().register(Backend, { messages } as unknown as Backend);
  for (const [gameId, body] of [
    ['one', 'Ada has guessed your drawing!'],
    ['other', 'Bob has sent you a drawing to guess!'],
    ['one', 'Ada has sent you a drawing to guess!'],
  ] as const) {
    const notifications = new BackgroundNotifications();
    received.next({ title: 'Scrawlix Me', body, data: { gameId } });
    notifications.close();
  }
  await vi.waitFor(() => expect(showNotification).toHaveBeenCalledTimes(3));
  const places = vi.mocked(showNotification).mock.calls.map(([{ id }, tag]) => [id, tag]);
  expect(places[2]).toEqual(places[0]);
  expect(places[1]?.[0]).not.toBe(places[0]?.[0]);
});
