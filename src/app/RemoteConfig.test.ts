import { BehaviorSubject } from 'rxjs';
import { expect, test, vi } from 'vitest';
import { expectLog } from '../../server/testing/expectLog';
import { BackendError } from '../backend/BackendError';
import type { ServerConnection } from '../backend/connection/ServerConnection';
import { LocalConfig } from '../backend/local/LocalConfig';
import { RemoteConfig } from './RemoteConfig';

test('a game that was started without a connection gets its configuration once there is one', async () => {
  expectLog('warn', 'The remote configuration could not be fetched');
  const request = vi
    .fn(async () => ({ scrawlix_events: 'rush', inspiration_enable: 'true' }))
    .mockRejectedValueOnce(new BackendError('unavailable', 'Offline'));
  const connected = new BehaviorSubject(false);
  const remote = new RemoteConfig(new LocalConfig({ request } as unknown as ServerConnection), connected);
  expect(await remote.getRemoteString('scrawlix_events')).toBe('{}');
  connected.next(true);
  await vi.waitFor(async () => expect(await remote.inspirationEnabled()).toBe(true));
  expect(await remote.getRemoteString('scrawlix_events')).toBe('rush');
  // It has what it asked for.
  connected.next(false);
  connected.next(true);
  expect(request).toHaveBeenCalledTimes(2);
  remote.close();
});
