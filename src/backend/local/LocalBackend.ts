import type { Backend, EventLog, Files, SystemNotices } from '../Backend';
import { nowMillis } from '../clock';
import { recallClock } from '../keptClock';
import { Line, type Socket } from '../line/Line';
import { LineDocuments } from '../line/LineDocuments';
import { lineFunctions } from '../line/lineFunctions';
import { Outbox } from '../line/Outbox';
import type { KeyValueStorage } from '../storage';
import { LocalAccounts } from './LocalAccounts';
import { LocalConfig } from './LocalConfig';
import { LocalFiles } from './LocalFiles';
import { LocalMessages } from './LocalMessages';
import { LocalPresence } from './LocalPresence';

export type SocketClass = new (url: string) => Socket;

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

/** Connects the game with the backend of this project. Everything can be used at once, before the line stands. */
export function connectLocalBackend({ storage, notices, ...options }: LocalBackendOptions): Backend {
  const url = new URL(options.url, globalThis.location?.href).href.replace(/\/$/, '');
  recallClock(storage);
  const outbox = new Outbox(storage);
  const SocketType = options.WebSocket ?? (globalThis.WebSocket as unknown as SocketClass);
  const line: Line = new Line(
    () => new SocketType(`${url.replace(/^http/, 'ws')}/socket`),
    {
      greeting: () => accounts.greeting(),
      greeted: (answer, took) => accounts.greeted(answer, took),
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
  const documents = new LineDocuments(line, () => accounts.currentUser.uid);
  const presence = new LocalPresence(line);
  const accounts = new LocalAccounts(url, line, storage, () => {
    documents.reopen();
    presence.reopen();
  });
  const files: Files = new LocalFiles(url, line, accounts);
  const config = new LocalConfig(line);
  const messages = new LocalMessages(storage, notices);
  const eventLog: EventLog = {
    write: (destination, name, properties = {}) => {
      const event = { at: nowMillis(), destination, name, properties };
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
    functions: lineFunctions(line),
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
