import { signedOut } from '../src/backend/Backend';
import { BackendError } from '../src/backend/BackendError';
import type { ServerClock, Welcome } from '../src/backend/shared/protocol';
import type { ClientConnection } from './ClientConnection';
import { cancelRequest, type OpenCommit } from './documents/Commits';
import { commitAs } from './documents/commitAs';
import { refusalText } from './errorText';
import type { Operation, Request, RequestOf } from './requests';
import { isTemporary } from './storageTrouble';

type Operations = {
  readonly [Name in Operation]: (connection: ClientConnection, request: RequestOf<Name>) => unknown;
};

/** Returns the signed-in player. Throws if there is none. */
function playerOn(connection: ClientConnection): string {
  if (!connection.playerId) throw new BackendError('unauthenticated', 'Nobody is signed in');
  return connection.playerId;
}

/** Processes a request only once, even if it arrives several times. */
function once(
  connection: ClientConnection,
  { id }: { readonly id: string },
  work: (commit: OpenCommit) => unknown,
): unknown {
  const { commits } = connection.services;
  connection.postponed.delete(id);
  return commits.runOnce(playerOn(connection), id, work, (error) => {
    if (isTemporary(error)) postpone(connection, id);
    return refusalText(error, connection.version);
  });
}

/** Most postponed requests that are remembered for one client. */
const maxPostponed = 1000;

function postpone({ postponed }: ClientConnection, id: string): void {
  if (postponed.size < maxPostponed) postponed.add(id);
}

/**
 * If a request couldn't be stored, postpones the writes that the phone had sent after it, or the older write would win in
 * the end. Signing out or in has to wait, too, or nobody could store them any more. The phone sends all of them again, in
 * order. Function calls don't wait: most of them only read, which also works with a full disk.
 */
function keepOrder(connection: ClientConnection, { id }: { readonly id: string }): void {
  const { postponed } = connection;
  if (postponed.size > 0 && !postponed.has(id)) {
    postpone(connection, id);
    throw new BackendError('unavailable', 'An earlier request has to be stored first');
  }
  postponed.clear();
}

export function handleRequest(connection: ClientConnection, [name, request]: Request): unknown {
  return (operations[name] as (connection: ClientConnection, request: object) => unknown)(
    connection,
    request,
  );
}

const operations: Operations = {
  ping: ({ services }) => ({ time: services.clock() }) satisfies ServerClock,

  // Accounts
  hello: (connection, { session, version, takesPieces }) => {
    connection.version = version;
    connection.takesPieces = takesPieces;
    const user = session ? connection.services.accounts.userOf(session) : undefined;
    connection.become(user?.uid ?? '', user ? session : '');
    return { ...(user ?? signedOut), time: connection.services.clock() } satisfies Welcome;
  },
  signInAnonymously: (connection, request) => {
    keepOrder(connection, request);
    const user = connection.services.accounts.signInAsGuest(request.session);
    connection.become(user.uid, request.session);
    return user;
  },
  signInWithCredential: (connection, request) => {
    keepOrder(connection, request);
    const { session, credential } = request;
    const identity = connection.services.providerTokens.check(credential);
    const user = connection.services.accounts.signIn(session, identity);
    connection.become(user.uid, session);
    return user;
  },
  linkWithCredential: (connection, request) => {
    const player = playerOn(connection);
    const { accounts, providerTokens } = connection.services;
    keepOrder(connection, request);
    // Processed once: the credential may have expired when the request arrives again, which then gets the first
    // response.
    return once(connection, request, () => accounts.link(player, providerTokens.check(request.credential)));
  },
  friendIds: (connection, { provider }) =>
    connection.services.accounts.friendIds(playerOn(connection), provider),
  updateDisplayName: (connection, request) => {
    const player = playerOn(connection);
    keepOrder(connection, request);
    return once(connection, request, () => connection.services.accounts.rename(player, request.name));
  },
  signOut: (connection, request) => {
    keepOrder(connection, request);
    // Older versions of the game don't say which session.
    connection.services.signOut(request.session || connection.session);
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
    const { rules } = connection.services;
    keepOrder(connection, request);
    return once(connection, request, (commit) => commitAs(player, request, commit, rules));
  },
  strike: (connection, request) => once(connection, request, cancelRequest),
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
  call: (connection, request) => {
    const player = playerOn(connection);
    const { functions } = connection.services;
    return once(connection, request, (commit) => functions.call(request.name, player, request.data, commit));
  },

  // Presence
  setNode: (connection, { path, value }) => connection.services.presence.set(connection, path, value),
  onDisconnect: (connection, { path, value }) =>
    connection.services.presence.onDisconnect(connection, path, value),
  watchNode: (connection, { path }) => {
    playerOn(connection);
    connection.services.presence.watch(connection, path);
  },
  unwatchNode: (connection, { path }) => connection.services.presence.unwatch(connection, path),
  goOffline: (connection) => connection.services.presence.leave(connection),

  // Other
  fileAddress: (connection, { path }) => {
    playerOn(connection);
    return connection.services.files.addressOf(path);
  },
  config: (connection) => connection.services.config.values,
  events: ({ playerId: player, services }, { id, events }) => {
    // The game sends events one by one. Without this limit, clients that aren't signed in could fill the disk.
    if (!player && events.length > 1) throw new BackendError('unauthenticated', 'Nobody is signed in');
    services.commits.storeOnce(id, () => {
      for (const event of events) services.events.write({ ...event, player });
    });
  },
};
