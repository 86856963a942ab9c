import { createServer, type IncomingMessage } from 'node:http';
import type { AddressInfo, Socket } from 'node:net';
import { fileURLToPath } from 'node:url';
import { WebSocketServer } from 'ws';
import { basePath, messageLimit } from '../src/backend/shared/protocol';
import { attempt } from './attempt';
import { ClientConnection } from './ClientConnection';
import { topics } from './functions';
import { serveGame } from './gameFiles';
import { handleHttpRequest } from './http';
import { startCommand } from './lockFolder';
import { mayConnect } from './mayConnect';
import { networkOf } from './networkOf';
import { robotTopicsFromSettings } from './robots';
import { type ServiceOptions, Services } from './Services';
import { adviceFor } from './storageTrouble';
import { watchConnection } from './watchConnection';

/**
 * Most requests of one connection at a time. Browsers send the next one when they have the response, which may be a moment
 * before the server knows. Thousands sent at once would take time and memory before anybody else has a turn.
 */
const maxOpen = 10;

export interface ServerOptions extends ServiceOptions {
  /** 0 uses any free port. */
  readonly port: number;
  /** Folder of the built game, which is served together with the backend. */
  readonly gameDir?: string;
  /** Origins of other pages that may use the backend. */
  readonly origins?: readonly string[];
}

export interface RunningServer {
  readonly url: string;
  readonly services: Services;
  close(): Promise<void>;
}

export async function startServer(options: ServerOptions): Promise<RunningServer> {
  const services = new Services(options);
  const game = serveGame(options.gameDir);
  /** Number of each connection's requests without a complete response. */
  const open = new WeakMap<Socket, number>();
  const http = createServer((request, response) => {
    const { socket } = request;
    const others = open.get(socket) ?? 0;
    if (others >= maxOpen) return void socket.destroy();
    open.set(socket, others + 1);
    response.once('close', () => open.set(socket, (open.get(socket) ?? 1) - 1));
    if (request.url?.startsWith(`${basePath}/`)) void handleHttpRequest(services, request, response);
    else attempt('Sending a file of the game', () => game(request, response));
  });
  const sockets = new WebSocketServer({
    server: http,
    path: `${basePath}/socket`,
    maxPayload: messageLimit,
    // Lets other clients run after each message, even if one sends many at once.
    allowSynchronousEvents: false,
    verifyClient: ({ req }: { req: IncomingMessage }) => mayConnect(req, options.origins),
  });
  const { queue } = services;
  sockets.on('connection', (socket, request) => {
    const connection = new ClientConnection(services, socket, networkOf(request));
    services.connections.add(connection);
    const isSignedIn = () => connection.playerId !== '';
    const unwatch = watchConnection(socket, request.socket, isSignedIn, services.unfinished);
    socket.on('message', (data: Buffer) => {
      // Reads nothing more from this client until the request has been processed.
      socket.pause();
      queue.add(
        connection,
        data,
        (text, isQuick) => {
          const isDone = !services.database.open || connection.receive(text, isQuick);
          if (isDone) socket.resume();
          return isDone;
        },
        () => socket.terminate(),
      );
    });
    // An invalid or too large message closes the connection; there is nothing else to do.
    socket.on('error', () => {});
    socket.on('close', () => {
      unwatch();
      services.connections.delete(connection);
      // Requests that arrived before are processed first.
      queue.add(connection, Buffer.alloc(0), () => {
        if (services.database.open) attempt('Saying goodbye', () => connection.leave());
        return true;
      });
    });
  });
  await new Promise<void>((resolve, reject) => {
    // Also reports errors of the port.
    sockets.once('error', reject);
    http.listen(options.port, resolve);
  }).catch((error) => {
    services.close();
    throw error;
  });
  const { port } = http.address() as AddressInfo;
  return {
    url: `http://localhost:${port}`,
    services,
    close: async () => {
      for (const socket of sockets.clients) socket.terminate();
      http.closeAllConnections();
      await new Promise((resolve) => http.close(resolve));
      services.close();
    },
  };
}

async function main(): Promise<void> {
  const gameDir = fileURLToPath(new URL('../dist', import.meta.url));
  const server = await startServer({
    port: Number(port),
    dataDir,
    gameDir,
    topics: [...topics, ...robotTopicsFromSettings()],
    standIn: process.env.STAND_IN !== 'off',
    origins: process.env.ORIGINS?.split(/[\s,]+/),
  });
  // Logs unexpected errors and keeps running for the other players. That is safe, since commits are stored completely
  // or not at all.
  process.on('uncaughtException', (error) => console.error('An error was not handled', error));
  server.services.runFirstJobs();
  // During development the game comes from elsewhere; here is at most an old build.
  console.log(`Scrawlix Me is at ${process.env.GAME_URL ?? server.url}`);
  const stop = () => void server.close().then(() => process.exit());
  process.once('SIGINT', stop);
  process.once('SIGTERM', stop);
}

const dataDir = process.env.DATA_DIR || '.data';
const port = process.env.PORT || '4173';

function reasonOf(error: NodeJS.ErrnoException): string {
  if (error.syscall === 'listen' || error.code === 'ERR_SOCKET_BAD_PORT') {
    const isTaken = error.code === 'EADDRINUSE';
    return `it can’t use port ${port}${isTaken ? ', which something else uses' : ''}. Choose another one: PORT=8080 ${startCommand}`;
  }
  // On a read-only disk a folder that can't be made is said to be missing.
  const isReadOnly = error.syscall === 'mkdir' && error.code === 'ENOENT';
  const advice = adviceFor(isReadOnly ? { code: 'EROFS' } : error);
  return advice ? `the data in "${dataDir}" has a problem. ${advice}` : error.message;
}

if (process.argv[1] === fileURLToPath(import.meta.url)) {
  main().catch((error) => {
    console.error(`The game can’t start: ${reasonOf(error)}`);
    process.exit(1);
  });
}
