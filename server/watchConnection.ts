import type { Socket } from 'node:net';
import type { WebSocket } from 'ws';
import { documentLimit, messageLimit, uploadTime } from '../src/backend/shared/protocol';
import type { Release } from '../src/state/Disposer';
import type { UnfinishedMessages } from './UnfinishedMessages';

const beat = 20_000;

/**
 * Longest message of a client that isn't signed in: one document. Not less, since a phone whose session has ended still
 * sends what it has, and would be cut off again and again.
 */
const maxFromStrangers = documentLimit + 64 * 1024;

/** Heartbeats in which the slowest phone has sent the longest message. */
const maxBeats = Math.ceil(uploadTime(messageLimit) / beat);
/** Anything shorter may be pongs, which keep the connection open without being a message. */
const minPart = 64 * 1024;

/** Ends a connection that is dead, and one that fills the memory with a message that doesn't end. */
export function watchConnection(
  socket: WebSocket,
  wire: Socket,
  isSignedIn: () => boolean,
  unfinished: UnfinishedMessages,
): Release {
  let isAlive = true;
  let heard = 0;
  /** Where the last whole message ended, and how long ago. */
  let [whole, beats] = [0, 0];
  const cut = () => socket.terminate();
  const timer = setInterval(() => {
    const isUnderWay = wire.bytesRead - whole > minPart;
    beats = isUnderWay ? beats + 1 : 0;
    // On a slow connection the answer to a ping waits behind a drawing that is still coming in.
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
