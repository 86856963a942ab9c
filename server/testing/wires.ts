import type { WebSocket } from 'ws';
import { Outbox } from '../../src/backend/connection/Outbox';
import { ServerConnection, type Socket } from '../../src/backend/connection/ServerConnection';
import { ServerDocuments } from '../../src/backend/connection/ServerDocuments';
import { memoryStorage } from '../../src/backend/storage';
import { ClientConnection } from '../ClientConnection';
import type { Services } from '../Services';

/** A connection between phone and backend. Its messages may still arrive after the phone has given it up. */
export interface Wire {
  readonly socket: Socket;
  readonly backend: ClientConnection;
  readonly up: string[];
  readonly down: string[];
  phase: 'new' | 'open' | 'closed';
}

export const arrive = ({ up, backend }: Wire): unknown => up.length > 0 && backend.receive(up.shift()!);
export const answer = ({ down, socket }: Wire): unknown =>
  down.length > 0 && socket.onmessage?.({ data: down.shift() });

export function open(wire: Wire): void {
  if (wire.phase !== 'new') return;
  wire.phase = 'open';
  wire.socket.onopen?.();
}

export function close(wire: Wire): void {
  if (wire.phase === 'closed') return;
  wire.phase = 'closed';
  wire.socket.onclose?.();
}

interface WiredPhone {
  readonly line: ServerConnection;
  readonly documents: ServerDocuments;
  /** Returns the phone's latest connection. */
  readonly wire: () => Wire;
}

/** Opens a phone whose messages arrive only when a test says so. Adds all its connections to `wires`. */
export function openWiredPhone(
  services: Services,
  session: string,
  { storage = memoryStorage(), wires = [] as Wire[] } = {},
): WiredPhone {
  const playerId = services.accounts.signInAsGuest(session).uid;
  const outbox = new Outbox(storage);
  let last: Wire;
  const openSocket = () => {
    const [up, down]: string[][] = [[], []];
    const end = {
      OPEN: 1,
      readyState: 1,
      bufferedAmount: 0,
      send: (text: string | Buffer) => down!.push(`${text}`),
    };
    const backend = new ClientConnection(services, end as unknown as WebSocket);
    const giveUp = () => {
      if (wire.phase === 'new') wire.phase = 'closed';
    };
    const socket = { send: (text: string) => up!.push(text), close: giveUp } as unknown as Socket;
    const wire: Wire = { socket, backend, up: up!, down: down!, phase: 'new' };
    wires.push(wire);
    last = wire;
    return socket;
  };
  const line: ServerConnection = new ServerConnection(
    openSocket,
    {
      greeting: () => ({ session, version: 1 }),
      greeted: () => {},
      reopened: () => documents.reopen(),
      changed: (news) => documents.take(news),
      brokenOff: (news) => documents.takeEarly(news),
      updated: () => documents.tell(),
      message: () => {},
    },
    outbox,
  );
  const documents = new ServerDocuments(line, () => playerId);
  documents.resume(outbox.open(playerId));
  line.open();
  return { line, documents, wire: () => last };
}
