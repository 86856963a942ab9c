import { getHeapStatistics } from 'node:v8';
import type { WebSocket } from 'ws';
import type { PushMessage } from '../src/backend/Backend';
import { BackendError } from '../src/backend/BackendError';
import type { StoredMap } from '../src/backend/Documents';
import { type Changes, pieceMark, rulesVersion, type ServerMessage } from '../src/backend/shared/protocol';
import { toText } from '../src/backend/shared/values';
import { cutGreediest } from './cutGreediest';
import type { Watcher } from './documents/Watches';
import { refusalText } from './errorText';
import { handleRequest } from './operations';
import type { PresenceClient } from './presence/PresenceNodes';
import { openMessage, readRequest } from './requests';
import type { Services } from './Services';

/** Unsent bytes at which a slow client is disconnected. It reconnects and catches up. */
const maxUnsent = 32 * 1024 * 1024;
/** Unsent bytes of all clients together, above which the greediest one is disconnected. */
const maxUnsentOfAll = 96 * 1024 * 1024;
/** The same for the memory that their watches take. */
const maxWatchedOfAll = getHeapStatistics().heap_size_limit / 4;
/** Below this number of unsent bytes, the total isn't checked. */
const usualUnsent = 1024 * 1024;

/** Longer texts are sent as bytes. */
const longText = 16 * 1024;
/**
 * Characters of documents in one message, unless a single one is longer, and of one piece of a longer message. The slowest
 * phones get it within three seconds. After a longer silence they would soon take the connection for dead, and begin
 * anew.
 */
const longPart = 25_000;
/** Counts whole characters, since half of an emoji can't be sent. */
const pieces = new RegExp(`[^]{1,${longPart}}`, 'gu');
/** Characters that a quick request may read and write, which takes a few milliseconds. */
const quickWork = 1024 * 1024;
/** The same for any request, including what follows from its writes. All players wait meanwhile. */
const maxWork = 32 * 1024 * 1024;

/** The connection of one client. Processes its requests in the order in which they arrive. */
export class ClientConnection implements Watcher, PresenceClient {
  /** Empty while nobody is signed in. */
  playerId = '';
  session = '';
  /** Version of the rules that the client's game uses. */
  version = rulesVersion;
  /** False for older games, which can only read whole messages. */
  takesPieces = false;
  /** Ids of requests that couldn't be stored, until the phone sends one of them again. */
  readonly postponed = new Set<string>();
  /**
   * Changes caused by the current request. They are sent together with its response, so that both take effect at
   * once.
   */
  private changes: Changes[] | undefined;

  constructor(
    readonly services: Services,
    private readonly socket: WebSocket,
    private readonly network = '',
  ) {}

  /** Who pays for the time that this connection's requests take. */
  get payers(): readonly unknown[] {
    return [this.playerId || this, this.network];
  }

  /**
   * Processes a request and sends the response. With `isQuick` it returns false if the request takes long. Nothing has
   * been changed or sent then, and the same message can be processed again.
   */
  receive(text: string, isQuick = false): boolean {
    const { store } = this.services;
    let message: ReturnType<typeof openMessage> | undefined;
    let answer: ServerMessage;
    this.changes = [];
    store.begin(isQuick ? quickWork : maxWork);
    try {
      message = openMessage(text);
      answer = { id: message.id, result: handleRequest(this, readRequest(message, this.playerId)) };
      store.checkWork();
    } catch (error) {
      if (store.takesLong && isQuick) {
        this.changes = undefined;
        store.begin();
        return false;
      }
      const cause = store.takesLong ? new BackendError('resource-exhausted', 'Too much at once') : error;
      const refusal = refusalText(cause, this.version);
      answer = { id: message?.id, error: refusal };
      // The client doesn't wait for a response when it opens a watch, so the error is also sent to the watch.
      const watch = message?.watch;
      if (Number.isSafeInteger(watch)) {
        this.changes.push({ documents: [], queries: [], refused: [[Number(watch), refusal]] });
      }
    }
    store.begin();
    const { changes } = this;
    this.changes = undefined;
    this.sendMessage(changes.length > 0 ? { ...answer, changes: merge(changes) } : answer);
    const { watchMemory, connections } = this.services;
    if (watchMemory.total > maxWatchedOfAll) {
      cutGreediest(connections, maxWatchedOfAll, (connection) => watchMemory.of(connection));
    }
    return true;
  }

  send(changes: Changes): void {
    if (this.changes) this.changes.push(changes);
    else this.sendMessage({ changes });
  }

  sendNode(path: string, value: StoredMap | null): void {
    this.sendMessage({ node: { path, value } });
  }

  /** Never throws. A client that can't be reached is disconnected, reconnects and catches up. */
  sendMessage(message: ServerMessage): void {
    if (this.socket.readyState !== this.socket.OPEN) return;
    try {
      if (this.unsent > maxUnsent) throw new Error('Too much is unsent');
      for (const text of textsOf(message).flatMap((text) => this.piecesOf(text))) {
        // Unsent buffers don't take up the JavaScript heap, which is limited. Unsent texts do.
        this.socket.send(text.length > longText ? Buffer.from(text) : text, { binary: false });
      }
      if (this.unsent > usualUnsent) cutGreediest(this.services.connections, maxUnsentOfAll, unsentOf);
    } catch (error) {
      console.error('A connection was closed because of an error', error);
      this.socket.terminate();
    }
  }

  private piecesOf(text: string): readonly string[] {
    if (!this.takesPieces || text.length <= longPart) return [text];
    return [...(text.match(pieces) ?? []), ''].map((piece) => pieceMark + piece);
  }

  get unsent(): number {
    return this.socket.bufferedAmount;
  }

  disconnect(): void {
    this.socket.terminate();
  }

  push(message: PushMessage): void {
    this.sendMessage({ push: message });
  }

  /** Sets the signed-in player, and ends all watches of the previous one. */
  become(playerId: string, session: string): void {
    if (playerId !== this.playerId) this.leave();
    this.playerId = playerId;
    this.session = session;
  }

  /** Disconnects a player whose account is gone. The phone reconnects, and learns that its session has ended. */
  signOut(): void {
    this.become('', '');
    this.socket.close();
  }

  leave(): void {
    this.services.live.releaseAll(this);
    this.services.presence.leave(this);
  }
}

const unsentOf = ({ unsent }: ClientConnection) => unsent;

/** Converts a message to text. With many or long documents it becomes several, which the phone applies together. */
function textsOf({ changes, ...answer }: ServerMessage): string[] {
  if (!changes || changes.documents.length < 2) return [toText({ ...answer, changes })];
  const { documents, ...others } = changes;
  const parts: string[] = [];
  for (const document of documents) {
    const text = toText(document);
    const last = parts.at(-1);
    if (last && last.length + text.length <= longPart) parts[parts.length - 1] = `${last},${text}`;
    else parts.push(text);
  }
  return parts.map((part, at) => {
    const isPart = at < parts.length - 1;
    const message = at === 0 ? { ...answer, isPart, changes: others } : { isPart, changes: { queries: [] } };
    // The documents are text already, and converting long ones again takes time. So they are put in before the end.
    return `${toText(message).slice(0, -'}}'.length)},"documents":[${part}]}}`;
  });
}

function merge(changes: readonly Changes[]): Changes {
  if (changes.length === 1) return changes[0]!;
  return {
    documents: changes.flatMap((change) => change.documents),
    queries: changes.flatMap((change) => change.queries),
    refused: changes.flatMap((change) => change.refused ?? []),
  };
}
