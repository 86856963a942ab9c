import type { WebSocket } from 'ws';
import {
  type AccountUser,
  type ProviderCredential,
  type PushMessage,
  signedOut,
} from '../src/backend/Backend';
import { BackendError } from '../src/backend/BackendError';
import type { StoredMap } from '../src/backend/Documents';
import {
  type Changes,
  type ErrorText,
  rulesVersion,
  type ServerMessage,
} from '../src/backend/shared/protocol';
import { fromText, isStoredMap, toText } from '../src/backend/shared/values';
import { checkDocumentPath, checkQuery, checkText, checkWrite, refuse } from './documents/checks';
import type { Watcher } from './documents/LiveQueries';
import { errorText } from './errorText';
import type { PresenceClient } from './presence/PresenceNodes';
import type { Services } from './Services';

type Arguments = StoredMap & { id: string };
type Operation = (connection: Connection, request: Arguments) => unknown;

/** A client that cannot keep up is cut off at this many unsent bytes; it comes back and catches up. */
const backlogLimit = 32 * 1024 * 1024;

/** One client on its line. Requests are carried out in the order in which they arrive. */
export class Connection implements Watcher, PresenceClient {
  user: AccountUser = signedOut;
  session = '';
  /** Of the rules that the game on the line goes by. */
  private version = rulesVersion;
  /** What the request in hand changes for this client; it travels with the answer, so both count at once. */
  private changes: Changes[] | undefined;

  constructor(
    readonly services: Services,
    private readonly socket: WebSocket,
  ) {}

  get playerId(): string {
    return this.user.uid;
  }

  receive(text: string): void {
    let id: string | undefined;
    let answer: ServerMessage;
    this.changes = [];
    try {
      const request = parse(text);
      id = typeof request.id === 'string' ? request.id : undefined;
      checkText(id, 'A request id', 100);
      const operation = operations.get(request.op as string);
      if (!operation) refuse(`Unknown operation: ${request.op}`);
      answer = { id, result: operation(this, request as Arguments) };
    } catch (error) {
      answer = { id, error: this.refusal(error) };
    }
    const changes = this.changes;
    this.changes = undefined;
    this.sendMessage(changes.length > 0 ? { ...answer, changes: merge(changes) } : answer);
  }

  /** A game that goes by other rules isn't told that its player may not: the next version of it, or of this, can. */
  private refusal(error: unknown): ErrorText {
    const text = errorText(error);
    if (text.code !== 'permission-denied' || text.details || this.version === rulesVersion) return text;
    return this.version < rulesVersion
      ? { code: 'outdated', message: 'The rules have changed since this version of the game' }
      : { code: 'unavailable', message: 'The backend has not been updated yet' };
  }

  greet(version: number): void {
    this.version = version;
  }

  send(changes: Changes): void {
    if (this.changes) this.changes.push(changes);
    else this.sendMessage({ changes });
  }

  sendNode(path: string, value: StoredMap | null): void {
    this.sendMessage({ node: { path, value } });
  }

  sendMessage(message: ServerMessage): void {
    if (this.socket.readyState !== this.socket.OPEN) return;
    if (this.socket.bufferedAmount > backlogLimit) this.socket.terminate();
    else this.socket.send(toText(message));
  }

  push(message: PushMessage): void {
    this.sendMessage({ push: message });
  }

  /** Nothing of the former player stays on the line. */
  become(user: AccountUser, session: string): void {
    if (user.uid !== this.user.uid) this.leave();
    this.user = user;
    this.session = session;
  }

  leave(): void {
    this.services.live.releaseAll(this);
    this.services.presence.leave(this);
  }
}

function parse(text: string): StoredMap {
  let request: unknown;
  try {
    request = fromText(text);
  } catch {
    refuse('The message is not readable');
  }
  return isStoredMap(request) ? request : refuse('The message is not a request');
}

function merge(changes: readonly Changes[]): Changes {
  if (changes.length === 1) return changes[0]!;
  return {
    documents: changes.flatMap((change) => change.documents),
    queries: changes.flatMap((change) => change.queries),
    refused: changes.flatMap((change) => change.refused ?? []),
  };
}

/** The player on the line; without one, nothing but signing in is allowed. */
function playerOn(connection: Connection): string {
  if (!connection.playerId) throw new BackendError('unauthenticated', 'Nobody is signed in');
  return connection.playerId;
}

function checkSession(value: unknown): string {
  const session = checkText(value, 'A session', 200);
  return session.length >= 32 ? session : refuse('The session is too short');
}

function checkCredential(value: unknown): ProviderCredential {
  if (!isStoredMap(value)) refuse('Not a credential');
  checkText(value.token, 'A credential', 100_000);
  return value as unknown as ProviderCredential;
}

function checkWatchId(value: unknown): number {
  return typeof value === 'number' ? value : refuse('Not a watch');
}

/** A refusal reaches the watch itself, like one that comes later. */
function openWatch(connection: Connection, watch: unknown, open: (id: number) => Changes): void {
  const id = checkWatchId(watch);
  try {
    playerOn(connection);
    connection.send(open(id));
  } catch (error) {
    connection.send({ documents: [], queries: [], refused: [[id, errorText(error)]] });
  }
}

function checkNode(value: unknown): StoredMap {
  return isStoredMap(value) && toText(value).length <= 1000 ? value : refuse('A node is a small map');
}

const operations: ReadonlyMap<string, Operation> = new Map<string, Operation>([
  ['ping', () => null],

  // Accounts
  [
    'hello',
    (connection, { session, version }) => {
      connection.greet(Number.isSafeInteger(version) ? Number(version) : 0);
      const user = session ? connection.services.accounts.userOf(checkSession(session)) : undefined;
      connection.become(user ?? signedOut, user ? (session as string) : '');
      return connection.user;
    },
  ],
  [
    'signInAnonymously',
    (connection, request) => {
      const session = checkSession(request.session);
      connection.become(connection.services.accounts.signInAsGuest(session), session);
      return connection.user;
    },
  ],
  [
    'signInWithCredential',
    (connection, request) => {
      const session = checkSession(request.session);
      const identity = connection.services.providerTokens.check(checkCredential(request.credential));
      const user = connection.services.accounts.signIn(session, identity);
      const { isNew: _isNew, ...account } = user;
      connection.become(account, session);
      return user;
    },
  ],
  [
    'linkWithCredential',
    (connection, request) => {
      const identity = connection.services.providerTokens.check(checkCredential(request.credential));
      const user = connection.services.accounts.link(playerOn(connection), identity);
      connection.user = user;
      return user;
    },
  ],
  [
    'friendIds',
    (connection, { provider }) =>
      connection.services.accounts.friendIds(playerOn(connection), checkText(provider, 'A provider')),
  ],
  [
    'updateDisplayName',
    (connection, { name }) => {
      connection.user = connection.services.accounts.rename(
        playerOn(connection),
        checkText(name, 'A name', 200),
      );
      return connection.user;
    },
  ],
  [
    'signOut',
    (connection) => {
      connection.services.accounts.signOut(connection.session);
      connection.become(signedOut, '');
      return null;
    },
  ],

  // Documents
  [
    'get',
    (connection, request) => {
      const path = checkDocumentPath(request.path);
      const { store, rules } = connection.services;
      const player = playerOn(connection);
      const found = store.get(path);
      rules.checkRead(player, path, found?.data, store);
      return { version: found?.version ?? 0, data: found?.data ?? null };
    },
  ],
  [
    'query',
    (connection, request) => {
      const { store, rules } = connection.services;
      const found = rules.query(playerOn(connection), checkQuery(request.query), store);
      return found.map(({ id, data }) => ({ id, data }));
    },
  ],
  [
    'commit',
    (connection, { id, writes, reads }) => {
      const player = playerOn(connection);
      if (!Array.isArray(writes) || writes.length > 500) refuse('Not a list of at most 500 writes');
      const checked = writes.map(checkWrite);
      const { commits, rules, store } = connection.services;
      return commits.runOnce(player, id, (commit) => {
        for (const read of Array.isArray(reads) ? reads : []) {
          const [path, version] = Array.isArray(read) ? read : refuse('Not a read');
          if ((store.get(checkDocumentPath(path))?.version ?? 0) !== version) {
            throw new BackendError('aborted', 'What was read has changed');
          }
        }
        for (const write of checked) commit.write(write);
        rules.checkWrites(player, commit);
      });
    },
  ],
  [
    'watchDocument',
    (connection, { watch, path, known }) => {
      const version = typeof known === 'number' ? known : undefined;
      const { live } = connection.services;
      openWatch(connection, watch, (id) =>
        live.watchDocument(connection, id, checkDocumentPath(path), version),
      );
    },
  ],
  [
    'watchQuery',
    (connection, { watch, query, known }) => {
      const versions = isStoredMap(known) ? (known as Record<string, number>) : {};
      const { live } = connection.services;
      openWatch(connection, watch, (id) => live.watchQuery(connection, id, checkQuery(query), versions));
    },
  ],
  ['unwatch', (connection, { watch }) => connection.services.live.release(connection, checkWatchId(watch))],

  // Functions
  [
    'call',
    (connection, { id, name, data }) => {
      const player = playerOn(connection);
      const { commits, functions } = connection.services;
      return commits.runOnce(player, id, (commit) =>
        functions.call(checkText(name, 'A function name'), player, data, commit),
      );
    },
  ],

  // Presence
  [
    'setNode',
    (connection, { path, value }) =>
      connection.services.presence.set(connection, checkDocumentPath(path), checkNode(value)),
  ],
  [
    'onDisconnect',
    (connection, { path, value }) =>
      connection.services.presence.onDisconnect(connection, checkDocumentPath(path), checkNode(value)),
  ],
  [
    'cancelOnDisconnect',
    (connection, { path }) =>
      connection.services.presence.cancelOnDisconnect(connection, checkDocumentPath(path)),
  ],
  [
    'watchNode',
    (connection, { path }) => {
      playerOn(connection);
      connection.services.presence.watch(connection, checkDocumentPath(path));
    },
  ],
  [
    'unwatchNode',
    (connection, { path }) => connection.services.presence.unwatch(connection, checkDocumentPath(path)),
  ],
  ['goOffline', (connection) => connection.services.presence.leave(connection)],

  // The rest
  [
    'fileAddress',
    (connection, { path }) => {
      playerOn(connection);
      return connection.services.files.addressOf(checkText(path, 'A path'));
    },
  ],
  ['config', (connection) => connection.services.config.values],
  [
    'events',
    (connection, { events }) => {
      for (const event of Array.isArray(events) ? events : []) {
        if (!isStoredMap(event)) refuse('Not an event');
        connection.services.events.write({
          at: typeof event.at === 'number' ? event.at : Date.now(),
          player: connection.playerId,
          destination: checkText(event.destination, 'A destination'),
          name: checkText(event.name, 'An event name'),
          properties: toText(event.properties ?? {}),
        });
      }
    },
  ],
]);
