import { firstValueFrom } from 'rxjs';
import { afterEach, expect, it, vi } from 'vitest';
import { WebSocket } from 'ws';
import { startTestServer } from '../../../server/testing/testServer';
import { clockJumps, nowMillis, setClockAhead } from '../clock';
import { basePath } from '../shared/protocol';
import { memoryStorage } from '../storage';
import { connectLocalBackend, type SocketClass } from './LocalBackend';

afterEach(() => {
  setClockAhead(0);
  vi.unstubAllGlobals();
});

it("uses the backend's time from the first event on, and corrects it after a clock was changed", async () => {
  const phone = new EventTarget();
  vi.stubGlobal('addEventListener', phone.addEventListener.bind(phone));
  const day = 86_400_000;
  let ahead = 2 * day;
  const server = await startTestServer({ clock: () => Date.now() + ahead });
  const backend = connectLocalBackend({
    url: `${server.url}${basePath}`,
    storage: memoryStorage(),
    WebSocket: WebSocket as unknown as SocketClass,
  });
  backend.eventLog.write('backend', 'start');
  await vi.waitFor(() => expect(server.services.events.read(1)).toHaveLength(1));
  const [event] = server.services.events.read(1);
  expect(event!.at - Date.now() - ahead).toBeCloseTo(0, -4);

  const jumped = firstValueFrom(clockJumps);
  ahead = -day;
  phone.dispatchEvent(new Event('visibilitychange'));
  await vi.waitFor(() => expect(nowMillis() - Date.now() - ahead).toBeCloseTo(0, -3));
  await jumped;
  backend.close();
  await server.close();
});
