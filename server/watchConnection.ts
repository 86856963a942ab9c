import type { Socket } from 'node:net';
import type { WebSocket } from 'ws';
import { documentLimit } from '../src/backend/shared/protocol';
import type { Release } from '../src/state/Disposer';
import type { UnfinishedMessages } from './UnfinishedMessages';

const beat = 20_000;

/**
 * Longest message of a client that isn't signed in: a single document. A phone whose session has ended still sends
 * its pending writes; with a lower limit, it would be disconnected again and again.
 */
const maxFromStrangers = documentLimit + 64 * 1024;

/** Number of intervals in which even the slowest phone has sent several of the longest documents. */
const maxBeats = 22;
/** Bytes. Less may just be pongs, which aren't messages. */
const minPart = 64 * 1024;

/** Closes connections that are dead, and those that fill the memory with a message that never ends. */
export function watchConnection(
  socket: WebSocket,
  wire: Socket,
  isSignedIn: () => boolean,
  unfinished: UnfinishedMessages,
): Release {
  let isAlive = true;
  let heard = 0;
  /** Bytes received up to the end of the last complete message, and the number of intervals since then. */
  let [whole, beats] = [0, 0];
  const cut = () => socket.terminate();
  const timer = setInterval(() => {
    const isUnderWay = wire.bytesRead - whole > minPart;
    beats = isUnderWay ? beats + 1 : 0;
    // On a slow connection, a pong has to wait for a large message that is still being sent. So received bytes count
    // as a sign of life, too.
    if ((!isAlive && wire.bytesRead === heard) || beats > maxBeats) cut();
    isAlive = false;
    heard = wire.bytesRead;
    socket.ping();
  }, beat);
  socket.on('pong', () => {
    isAlive = true;
  });
  socket.on('message', () => {
    [whole, beats] = [wire.bytesRead, 0];
    unfinished.end(socket);
  });
  wire.on('data', () => {
    const length = wire.bytesRead - whole;
    if (length > maxFromStrangers && !isSignedIn()) cut();
    else if (length > 0) unfinished.note(socket, length, cut);
  });
  return () => {
    clearInterval(timer);
    unfinished.end(socket);
  };
}
