import { once } from 'node:events';
import { WebSocket } from 'ws';
import type { Socket } from '../../src/backend/connection/ServerConnection';
import { randomId } from '../../src/backend/shared/protocol';

/** More turns of the event loop than a phone needs to react to a response. */
const reactionTurns = 50;
const maxTrips = 50;

/**
 * The line between a phone and the server. Everything that the phone sends until it can only wait makes one trip there
 * and back, together. So the number of trips tells how often the phone has to wait, on quick and slow computers alike.
 */
export class TripCounter implements Socket {
  onopen: Socket['onopen'] = null;
  onmessage: Socket['onmessage'] = null;
  onclose: Socket['onclose'] = null;
  onerror: Socket['onerror'] = null;
  private readonly socket: WebSocket;
  private readonly opened: Promise<void>;
  private readonly sent: string[] = [];
  private readonly received: string[] = [];
  private readonly travellers: Array<() => void> = [];

  constructor(url: string) {
    this.socket = new WebSocket(url);
    this.socket.on('message', (data) => this.received.push(String(data)));
    this.opened = once(this.socket, 'open').then(() => this.onopen?.());
  }

  send(text: string): void {
    this.sent.push(text);
  }

  close(): void {
    this.socket.close();
  }

  /** For files, which don't come with the messages: resolves when the next trip is over. */
  travel(): Promise<void> {
    return new Promise((resolve) => void this.travellers.push(resolve));
  }

  async countUntil(isTrue: () => boolean): Promise<number> {
    await this.opened;
    for (let trips = 0; trips < maxTrips; trips++) {
      for (let turn = 0; turn < reactionTurns; turn++) await new Promise(setImmediate);
      if (isTrue()) return trips;
      await this.makeTrip();
    }
    throw new Error(`Not even after ${maxTrips} trips`);
  }

  private async makeTrip(): Promise<void> {
    const travellers = this.travellers.splice(0);
    // The server answers in order, so the answer to this message is the last one.
    const last = randomId();
    for (const text of [...this.sent.splice(0), JSON.stringify({ id: last, op: 'ping' })])
      this.socket.send(text);
    while (!this.received.some((text) => text.includes(last))) await once(this.socket, 'message');
    for (const data of this.received.splice(0)) this.onmessage?.({ data });
    for (const arrive of travellers) arrive();
  }
}
