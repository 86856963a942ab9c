import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { WebSocketServer } from 'ws';
import { basePath, messageLimit } from '../src/backend/local/protocol';
import { Connection } from './Connection';
import { answerHttp } from './http';
import { type ServiceOptions, Services } from './Services';

export interface ServerOptions extends ServiceOptions {
  /** 0 takes any free port. */
  readonly port: number;
  readonly host?: string;
  /** The built game, served beside the backend. */
  readonly gameDir?: string;
}

export interface RunningServer {
  readonly url: string;
  readonly services: Services;
  close(): Promise<void>;
}

export async function startServer(options: ServerOptions): Promise<RunningServer> {
  const services = new Services(options);
  const http = createServer((request, response) => answerHttp(services, options.gameDir, request, response));
  const sockets = new WebSocketServer({
    server: http,
    path: `${basePath}/socket`,
    maxPayload: messageLimit,
  });
  sockets.on('connection', (socket) => {
    const connection = new Connection(services, socket);
    services.connections.add(connection);
    let alive = true;
    const heartbeat = setInterval(() => {
      if (!alive) socket.terminate();
      alive = false;
      socket.ping();
    }, 20_000);
    socket.on('pong', () => {
      alive = true;
    });
    socket.on('message', (data) => connection.receive(data.toString()));
    // An oversized or broken message closes the line by itself; there is nobody else to tell.
    socket.on('error', () => {});
    socket.on('close', () => {
      clearInterval(heartbeat);
      services.connections.delete(connection);
      if (services.database.open) connection.leave();
    });
  });
  await new Promise<void>((resolve, reject) => {
    http.once('error', reject);
    http.listen(options.port, options.host, resolve);
  });
  const { port } = http.address() as AddressInfo;
  return {
    url: `http://localhost:${port}`,
    services,
    close: async () => {
      for (const socket of sockets.clients) socket.terminate();
      await new Promise((resolve) => http.close(resolve));
      services.close();
    },
  };
}
