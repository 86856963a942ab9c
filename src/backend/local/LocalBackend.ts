import { distinctUntilChanged, filter, firstValueFrom, map, skip } from 'rxjs';
import type { Backend, EventLog, Files, SystemNotifications } from '../Backend';
import { BackendError } from '../BackendError';
import { nowMillis, phoneMillis } from '../clock';
import { Outbox } from '../connection/Outbox';
import { ServerConnection, type Socket } from '../connection/ServerConnection';
import { ServerDocuments } from '../connection/ServerDocuments';
import { serverFunctions } from '../connection/serverFunctions';
import { learnClock, recallClock } from '../keptClock';
import type { KeyValueStorage } from '../storage';
import { LocalAccounts } from './LocalAccounts';
import { LocalConfig } from './LocalConfig';
import { LocalFiles } from './LocalFiles';
import { LocalMessages } from './LocalMessages';
import { LocalPresence } from './LocalPresence';

export type SocketClass = new (url: string) => Socket;

export interface LocalBackendOptions {
  /** The backend's URL, which may be a path on the page's own origin. */
  readonly url: string;
  /** Saves the session and unsent writes. */
  readonly storage: KeyValueStorage;
  /** If missing, every request for permission is granted. */
  readonly notices?: SystemNotifications;
  /** For environments without a built-in WebSocket. */
  readonly WebSocket?: SocketClass;
}

/**
 * Connects the game to this project's own backend. The result can be used at once, even before there is a connection.
 */
export function connectLocalBackend({ storage, notices, ...options }: LocalBackendOptions): Backend {
  const url = new URL(options.url, globalThis.location?.href).href.replace(/\/$/, '');
  recallClock(storage);
  const outbox = new Outbox(storage);
  const SocketType = options.WebSocket ?? (globalThis.WebSocket as unknown as SocketClass);
  const connection: ServerConnection = new ServerConnection(
    () => new SocketType(`${url.replace(/^http/, 'ws')}/socket`),
    {
      greeting: () => accounts.greeting(),
      greeted: (answer) => accounts.greeted(answer),
      clockTold: (time, uncertainty) => learnClock(storage, time - phoneMillis(), uncertainty),
      reopened: () => {
        documents.reopen();
        presence.reopen();
        config.catchUp().catch(() => {});
      },
      changed: (changes) => documents.take(changes),
      brokenOff: (changes) => documents.takeEarly(changes),
      updated: () => documents.tell(),
      message: (message) => {
        if (message.node) presence.take(message.node);
        if (message.push) messages.take(message.push);
        if (message.configChanged) config.take(message.configChanged);
      },
    },
    outbox,
  );
  const playerId = () => accounts.currentUser.uid;
  const documents = new ServerDocuments(connection, playerId);
  const presence = new LocalPresence(connection);
  const sendUnsent = (uid: string) => documents.resume(outbox.open(uid));
  const accounts = new LocalAccounts(url, connection, storage, sendUnsent, () => {
    documents.reopen();
    presence.reopen();
  });
  const files: Files = new LocalFiles(url, connection, accounts);
  const config = new LocalConfig(connection);
  const messages = new LocalMessages(storage, notices);
  // Events wait for the first connection, since the time may be wrong by days before.
  const firstConnection = firstValueFrom(connection.connected.pipe(filter(Boolean)), { defaultValue: false });
  const eventLog: EventLog = {
    write: async (destination, name, properties = {}) => {
      const happenedAt = performance.now();
      await firstConnection;
      const at = nowMillis() - (performance.now() - happenedAt);
      try {
        await connection.request('events', { events: [{ at, destination, name, properties }] });
      } catch (error) {
        // The game was closed in the meantime.
        if (error instanceof BackendError && error.code === 'unavailable') return;
        console.error(`The event ${name} cannot be sent`, error);
      }
    },
  };
  sendUnsent(accounts.lastUid);
  // Whoever signs in may have left something unsent when signing out in another tab.
  accounts.users
    .pipe(
      map(({ uid }) => uid),
      distinctUntilChanged(),
      skip(1),
    )
    .subscribe(sendUnsent);
  accounts.finishSignOut();
  connection.open();
  return {
    accounts,
    documents,
    presence,
    functions: serverFunctions(connection, playerId),
    files,
    config,
    messages,
    eventLog,
    close: () => {
      accounts.close();
      connection.close();
    },
  };
}
