import type { Firestore } from 'firebase/firestore';
import type { Socket } from '../connection/ServerConnection';
import type { DocumentPath, Query } from '../Documents';
import { joined } from '../shared/documents';
import { fromText } from '../shared/values';
import { HostedReads } from './HostedReads';
import { HostedRequests, type SendRequests } from './HostedRequests';
import { refusalText } from './hostedError';
import { ServerMessageBatch } from './ServerMessageBatch';

export interface HostedSocketOptions {
  readonly store: Firestore;
  readonly playerId: () => string;
  readonly send: SendRequests;
  /** Returns true if an earlier run of the game has left the request. No caller waits for it or would repeat it. */
  readonly isLeftOver: (id: string) => boolean;
}

/** A request by `ServerConnection` for documents or functions. */
interface Request {
  readonly id: string;
  readonly op: string;
  readonly path: DocumentPath;
  readonly query: Query;
  readonly watch: number;
  readonly writes?: ReadonlyArray<{ readonly path: DocumentPath }>;
}

/** Matches the documents above a path, since the right to read a document may depend on them. */
const isAbove = (path: readonly string[]) => (other: string) => `${joined(path)}/`.startsWith(`${other}/`);

/** Replaces the WebSocket to the local backend when the game runs on a hosted project. */
export class HostedSocket implements Socket {
  onopen: Socket['onopen'] = null;
  onmessage: Socket['onmessage'] = null;
  onclose: Socket['onclose'] = null;
  onerror: Socket['onerror'] = null;
  private readonly batch = new ServerMessageBatch((message) => this.onmessage?.({ data: message }));
  private readonly reads: HostedReads;
  private readonly requests: HostedRequests;
  private readonly playerId: () => string;
  private isClosed = false;

  constructor({ store, playerId, send, isLeftOver }: HostedSocketOptions) {
    this.playerId = playerId;
    this.requests = new HostedRequests(store, playerId, send, this.batch, isLeftOver, (documents) =>
      this.reads.whenOpen(documents),
    );
    this.reads = new HostedReads(store, playerId, this.batch, (path) => this.requests.written(isAbove(path)));
    globalThis.addEventListener?.('offline', this.drop);
    queueMicrotask(() => (globalThis.navigator?.onLine === false ? this.drop() : this.onopen?.()));
  }

  get isReceiving(): boolean {
    return this.reads.isReceiving;
  }

  send(text: string): void {
    const request = fromText(text) as Request;
    const { id, op, path, query, watch, writes } = request;
    if (op === 'commit' || op === 'call') this.requests.add(id, text, writes);
    else if (op === 'strike') this.requests.strike(id, text);
    else if (op === 'get') this.answer(id, this.get(path));
    else if (op === 'query') this.answer(id, this.query(query));
    else {
      if (op === 'watchDocument') this.reads.watchDocument(watch, path);
      if (op === 'watchQuery') this.reads.watchQuery(watch, query);
      if (op === 'unwatch') this.reads.unwatch(watch);
      this.batch.addAnswer({ id, result: null });
    }
  }

  close(): void {
    this.isClosed = true;
    globalThis.removeEventListener?.('offline', this.drop);
    this.requests.close();
    this.reads.close();
    this.batch.close();
  }

  private readonly drop = (): void => {
    if (this.isClosed) return;
    this.close();
    this.onclose?.();
  };

  /** Waits for the player's own pending writes, so that the result includes them. */
  private async get(path: DocumentPath): Promise<unknown> {
    await this.requests.written(isAbove(path));
    return this.reads.get(path);
  }

  private async query(query: Query): Promise<unknown> {
    const collection = `${joined(query.collection)}/`;
    const isOver = isAbove(query.collection);
    await this.requests.written((path) => path.startsWith(collection) || isOver(path));
    return this.reads.query(query);
  }

  private answer(id: string, found: Promise<unknown>): void {
    found.then(
      (result) => this.batch.addAnswer({ id, result }),
      (error) => this.batch.addAnswer({ id, error: refusalText(error, this.playerId()) }),
    );
  }
}
