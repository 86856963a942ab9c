import type { Backend, EventLog, Files, Functions, SystemNotices } from '../Backend';
import { BackendError } from '../BackendError';
import type { KeyValueStorage } from '../storage';
import { Timestamp } from '../Timestamp';
import { Line, type SocketClass } from './Line';
import { LocalAccounts } from './LocalAccounts';
import { LocalConfig } from './LocalConfig';
import { LocalDocuments } from './LocalDocuments';
import { LocalFiles } from './LocalFiles';
import { LocalMessages } from './LocalMessages';
import { LocalPresence } from './LocalPresence';
import { Outbox } from './Outbox';

export interface LocalBackendOptions {
  /** Where the backend answers; a path is one of the page's own origin. */
  readonly url: string;
  /** Where the client keeps who is signed in and what is not sent yet. */
  readonly storage: KeyValueStorage;
  /** Without it every wish to notify is granted. */
  readonly notices?: SystemNotices;
  /** For places without a WebSocket of their own. */
  readonly WebSocket?: SocketClass;
}

const callLimit = 60_000;

/** Connects the game with the backend of this project. Everything can be used at once, before the line stands. */
export function connectLocalBackend({ storage, notices, ...options }: LocalBackendOptions): Backend {
  const url = new URL(options.url, globalThis.location?.href).href.replace(/\/$/, '');
  const outbox = new Outbox(storage);
  const line: Line = new Line(
    `${url.replace(/^http/, 'ws')}/socket`,
    options.WebSocket ?? (globalThis.WebSocket as unknown as SocketClass),
    {
      greeting: () => accounts.greeting(),
      greeted: (answer) => accounts.greeted(answer),
      reopened: () => {
        documents.reopen();
        presence.reopen();
        config.catchUp().catch(() => {});
      },
      changed: (changes) => documents.take(changes),
      flush: () => documents.tell(),
      message: (message) => {
        if (message.node) presence.take(message.node);
        if (message.push) messages.take(message.push);
        if (message.configChanged) config.take(message.configChanged);
      },
    },
    outbox,
  );
  const documents = new LocalDocuments(line, () => accounts.currentUser.uid);
  const presence = new LocalPresence(line);
  const accounts = new LocalAccounts(url, line, storage, () => {
    documents.reopen();
    presence.reopen();
  });
  const files: Files = new LocalFiles(url, line, accounts);
  const config = new LocalConfig(line);
  const messages = new LocalMessages(storage, notices);
  const functions: Functions = {
    call: async (name, data = null) => {
      try {
        return await line.request('call', { name, data }, { patience: callLimit });
      } catch (error) {
        if (!(error instanceof BackendError) || error.code !== 'unavailable') throw error;
        throw new BackendError('deadline-exceeded', `The function ${name} did not answer`);
      }
    },
  };
  const eventLog: EventLog = {
    write: (destination, name, properties = {}) => {
      const event = { at: Timestamp.now().toMillis(), destination, name, properties };
      try {
        line.request('events', { events: [event] }).catch(() => {});
      } catch (error) {
        console.error(`The event ${name} cannot be sent`, error);
      }
    },
  };
  documents.resume(outbox.open(accounts.lastUid));
  accounts.finishSignOut();
  line.open();
  return {
    accounts,
    documents,
    presence,
    functions,
    files,
    config,
    messages,
    eventLog,
    close: () => {
      accounts.close();
      line.close();
    },
  };
}
