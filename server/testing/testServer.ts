import { WebSocket } from 'ws';
import type { Backend } from '../../src/backend/Backend';
import { connectLocalBackend, type SocketClass } from '../../src/backend/local/LocalBackend';
import { basePath } from '../../src/backend/shared/protocol';
import { type KeyValueStorage, memoryStorage } from '../../src/backend/storage';
import { startServer } from '../main';
import type { ServiceOptions, Services } from '../Services';

export interface TestServer {
  readonly url: string;
  /** The server's services. `services.commits.run(...)` writes without access rules. */
  readonly services: Services;
  /** Connects another phone. Passing a storage again restarts the phone that it belongs to. */
  connect(storage?: KeyValueStorage): Promise<Backend>;
  close(): Promise<void>;
}

/** Starts a complete backend in this process. Its data is in memory, unless a folder is given. */
export async function startTestServer(options: ServiceOptions = {}): Promise<TestServer> {
  const server = await startServer({ refuseUnindexed: true, ...options, port: 0 });
  const phones: Backend[] = [];
  return {
    url: server.url,
    services: server.services,
    connect: async (storage = memoryStorage()) => {
      const phone = connectLocalBackend({
        url: `${server.url}${basePath}`,
        storage,
        WebSocket: WebSocket as unknown as SocketClass,
      });
      phones.push(phone);
      await new Promise<void>((resolve) => {
        phone.presence.connected.subscribe((connected) => connected && resolve());
      });
      return phone;
    },
    close: async () => {
      for (const phone of phones) phone.close();
      await server.close();
    },
  };
}
