import { distinctUntilChanged, map, pairwise } from 'rxjs';
import { delayMilliseconds } from '../../state/waits';
import type { Accounts, Functions } from '../Backend';
import { Outbox } from '../connection/Outbox';
import { ServerConnection } from '../connection/ServerConnection';
import { ServerDocuments } from '../connection/ServerDocuments';
import { serverFunctions } from '../connection/serverFunctions';
import type { Documents } from '../Documents';
import type { KeyValueStorage } from '../storage';
import { HostedSocket, type HostedSocketOptions } from './HostedSocket';

/** Milliseconds that signing out waits for the last writes. Long enough to send them twice. */
const signOutTimeout = 5000;

export interface HostedConnectionOptions extends Omit<HostedSocketOptions, 'playerId' | 'isLeftOver'> {
  readonly accounts: Pick<Accounts, 'currentUser' | 'users'>;
  /** Saves writes that aren't confirmed yet. */
  readonly storage: KeyValueStorage;
}

export interface HostedConnection {
  readonly documents: Documents;
  readonly functions: Functions;
  /** Waits a moment for pending writes. */
  settled(): Promise<void>;
  close(): void;
}

/**
 * Opens the same connection as for the local backend: the player's writes show at once, and survive an outage and
 * closing the game.
 */
export function openHostedConnection({
  accounts,
  storage,
  ...place
}: HostedConnectionOptions): HostedConnection {
  const playerId = () => accounts.currentUser.uid;
  const outbox = new Outbox(storage);
  const leftOver = new Set<string>();
  const isLeftOver = (id: string) => leftOver.has(id);
  const connection: ServerConnection = new ServerConnection(
    () => new HostedSocket({ ...place, playerId, isLeftOver }),
    {
      greeting: () => ({}),
      greeted: () => {},
      reopened: () => documents.reopen(),
      changed: (changes) => documents.take(changes),
      brokenOff: (changes) => documents.takeEarly(changes),
      updated: () => documents.tell(),
      message: () => {},
    },
    outbox,
  );
  const documents = new ServerDocuments(connection, playerId);
  const uids = accounts.users.pipe(
    map(({ uid }) => uid),
    distinctUntilChanged(),
    pairwise(),
  );
  const resume = () => {
    const writes = outbox.open(playerId());
    for (const { id } of writes) leftOver.add(id);
    documents.resume(writes);
  };
  // The previous player's requests must not be sent in the next one's name. They wait until that player signs in
  // again.
  const following = uids.subscribe(([former]) => {
    if (former) connection.giveUpAll('Somebody else is signed in');
    documents.reopen();
    resume();
  });
  resume();
  connection.open();
  return {
    documents,
    functions: serverFunctions(connection, playerId),
    settled: async () => {
      const end = performance.now() + signOutTimeout;
      const isWaiting = () => connection.connected.value && outbox.open(playerId()).length > 0;
      while (isWaiting() && performance.now() < end) await delayMilliseconds(100);
    },
    close: () => {
      following.unsubscribe();
      connection.close();
    },
  };
}
