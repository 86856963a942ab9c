import { type AccountUser, signedOut } from '../src/backend/Backend';
import { BackendError } from '../src/backend/BackendError';
import type { Connection } from './Connection';
import { commitAs } from './documents/commitAs';
import type { Operation, Request, RequestOf } from './requests';

type Operations = {
  readonly [Name in Operation]: (connection: Connection, request: RequestOf<Name>) => unknown;
};

/** The player on the line; without one, nothing but signing in is allowed. */
function playerOn(connection: Connection): string {
  if (!connection.playerId) throw new BackendError('unauthenticated', 'Nobody is signed in');
  return connection.playerId;
}

/** Carries out a request. */
export function operate(connection: Connection, [name, request]: Request): unknown {
  return (operations[name] as (connection: Connection, request: object) => unknown)(connection, request);
}

const operations: Operations = {
  ping: () => null,

  // Accounts
  hello: (connection, { session, version }) => {
    connection.version = version;
    const user = session ? connection.services.accounts.userOf(session) : undefined;
    connection.become(user ?? signedOut, user ? session : '');
    return connection.user;
  },
  signInAnonymously: (connection, { session }) => {
    connection.become(connection.services.accounts.signInAsGuest(session), session);
    return connection.user;
  },
  signInWithCredential: (connection, { session, credential }) => {
    const identity = connection.services.providerTokens.check(credential);
    const user = connection.services.accounts.signIn(session, identity);
    const { isNew: _isNew, ...account } = user;
    connection.become(account, session);
    return user;
  },
  linkWithCredential: (connection, { credential }) => {
    const identity = connection.services.providerTokens.check(credential);
    return renamed(connection, connection.services.accounts.link(playerOn(connection), identity));
  },
  friendIds: (connection, { provider }) =>
    connection.services.accounts.friendIds(playerOn(connection), provider),
  updateDisplayName: (connection, { name }) =>
    renamed(connection, connection.services.accounts.rename(playerOn(connection), name)),
  signOut: (connection) => {
    connection.services.signOut(connection.session);
    return null;
  },

  // Documents
  get: (connection, { path }) => {
    const player = playerOn(connection);
    const { store, rules } = connection.services;
    const found = store.get(path);
    rules.checkRead(player, path, found?.data, store);
    return { version: found?.version ?? 0, data: found?.data ?? null };
  },
  query: (connection, { query }) => {
    const { store, rules } = connection.services;
    return rules.query(playerOn(connection), query, store).map(({ id, data }) => ({ id, data }));
  },
  commit: (connection, request) => {
    const player = playerOn(connection);
    const { commits, rules } = connection.services;
    return commits.runOnce(player, request.id, (commit) => commitAs(player, request, commit, rules));
  },
  watchDocument: (connection, { watch, path, known }) => {
    playerOn(connection);
    connection.send(connection.services.live.watchDocument(connection, watch, path, known));
  },
  watchQuery: (connection, { watch, query, known }) => {
    playerOn(connection);
    connection.send(connection.services.live.watchQuery(connection, watch, query, known));
  },
  unwatch: (connection, { watch }) => connection.services.live.release(connection, watch),

  // Functions
  call: (connection, { id, name, data }) => {
    const player = playerOn(connection);
    const { commits, functions } = connection.services;
    return commits.runOnce(player, id, (commit) => functions.call(name, player, data, commit));
  },

  // Presence
  setNode: (connection, { path, value }) => connection.services.presence.set(connection, path, value),
  onDisconnect: (connection, { path, value }) =>
    connection.services.presence.onDisconnect(connection, path, value),
  cancelOnDisconnect: (connection, { path }) =>
    connection.services.presence.cancelOnDisconnect(connection, path),
  watchNode: (connection, { path }) => {
    playerOn(connection);
    connection.services.presence.watch(connection, path);
  },
  unwatchNode: (connection, { path }) => connection.services.presence.unwatch(connection, path),
  goOffline: (connection) => connection.services.presence.leave(connection),

  // The rest
  fileAddress: (connection, { path }) => {
    playerOn(connection);
    return connection.services.files.addressOf(path);
  },
  config: (connection) => connection.services.config.values,
  events: ({ playerId: player, services }, { id, events }) =>
    services.commits.storeOnce(id, () => {
      for (const event of events) services.events.write({ ...event, player });
    }),
};

function renamed(connection: Connection, user: AccountUser): AccountUser {
  connection.user = user;
  return user;
}
