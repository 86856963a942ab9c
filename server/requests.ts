import type { ProviderCredential } from '../src/backend/Backend';
import { BackendError } from '../src/backend/BackendError';
import type { DocumentPath, StoredMap, StoredValue } from '../src/backend/Documents';
import { fromText, isStoredMap, toText } from '../src/backend/shared/values';
import {
  checkDocumentPath,
  checkList,
  checkQuery,
  checkText,
  checkValue,
  checkWrite,
  refuse,
} from './documents/checks';

/**
 * Limits of requests. This file checks all data from connections completely, so that the rest of the server can rely
 * on it.
 */

/**
 * Values in a message. The game sends some thousand at most; its large messages are long texts, which take far less time
 * than as many characters of short values.
 */
const maxValues = 50_000;
const maxWrites = 500;
const maxReads = 500;
const maxEvents = 100;
const maxNodeLength = 1000;
const maxNodePathLength = 200;
const maxEventLength = 20_000;

type Arguments = Readonly<Record<string, unknown>>;

const checkCount = (value: unknown, what: string): number =>
  Number.isSafeInteger(value) && Number(value) >= 0 ? Number(value) : refuse(`${what} is not a whole number`);

function checkSession(value: unknown): string {
  const session = checkText(value, 'A session', 200);
  return session.length >= 32 ? session : refuse('The session is too short');
}

const providers: ReadonlySet<unknown> = new Set<ProviderCredential['provider']>([
  'facebook.com',
  'apple.com',
]);

function checkProvider(value: unknown): ProviderCredential['provider'] {
  return providers.has(value)
    ? (value as ProviderCredential['provider'])
    : refuse('There is no such provider');
}

function checkCredential(value: unknown): ProviderCredential {
  if (!isStoredMap(value)) refuse('Not a credential');
  const provider = checkProvider(value.provider);
  const token = checkText(value.token, 'A credential', 100_000);
  return { provider, token, ...(value.nonce != null && { nonce: checkText(value.nonce, 'A nonce') }) };
}

/** Reads the path and version of a document that a transaction has read. The version is 0 for a missing one. */
function checkRead(value: unknown): readonly [DocumentPath, number] {
  if (!Array.isArray(value)) refuse('Not a read');
  return [checkDocumentPath(value[0]), checkCount(value[1], 'A version')];
}

function checkNode(value: unknown): StoredMap {
  if (!isStoredMap(value)) refuse('A node is a map');
  checkValue(value);
  return toText(value).length <= maxNodeLength ? value : refuse('The node is too large');
}

function checkKnown(value: unknown): ReadonlyMap<string, number> {
  if (value == null) return new Map();
  if (!isStoredMap(value)) refuse('Not a list of versions');
  return new Map(Object.entries(value).map(([id, version]) => [id, checkCount(version, 'A version')]));
}

function checkEvent(value: unknown) {
  if (!isStoredMap(value)) refuse('Not an event');
  const { at, destination, name, properties = {} } = value;
  checkValue(properties);
  const text = toText(properties);
  if (text.length > maxEventLength) refuse('The event is too large');
  return {
    // Phones send fractions of a millisecond.
    at: checkCount(Math.floor(Number(at)), 'A time'),
    destination: checkText(destination, 'A destination', 100),
    name: checkText(name, 'An event name', 200),
    properties: text,
  };
}

const nothing = () => ({});
const pathOnly = ({ path }: Arguments) => ({ path: checkDocumentPath(path) });
const nodePath = ({ path }: Arguments) => {
  const checked = checkDocumentPath(path);
  return checked.join('/').length <= maxNodePathLength ? { path: checked } : refuse('The path is too long');
};
const pathAndNode = ({ path, value }: Arguments) => ({ ...nodePath({ path }), value: checkNode(value) });

/** Checks and returns the arguments of each operation. */
const readers = {
  ping: nothing,

  // Accounts
  hello: ({ session, version = 0, takesPieces }: Arguments) => ({
    session: session ? checkSession(session) : '',
    version: checkCount(version, 'A version'),
    takesPieces: takesPieces === true,
  }),
  signInAnonymously: ({ session }: Arguments) => ({ session: checkSession(session) }),
  signInWithCredential: ({ session, credential }: Arguments) => ({
    session: checkSession(session),
    credential: checkCredential(credential),
  }),
  linkWithCredential: ({ credential }: Arguments) => ({ credential: checkCredential(credential) }),
  friendIds: ({ provider }: Arguments) => ({ provider: checkProvider(provider) }),
  updateDisplayName: ({ name }: Arguments) => ({ name: checkText(name, 'A name', 200) }),
  signOut: ({ session }: Arguments) => ({ session: session ? checkSession(session) : '' }),

  // Documents
  get: pathOnly,
  query: ({ query }: Arguments) => ({ query: checkQuery(query) }),
  commit: ({ writes, reads }: Arguments) => ({
    writes: checkList(writes, 'Writes', maxWrites).map(checkWrite),
    reads: checkList(reads ?? [], 'Reads', maxReads).map(checkRead),
  }),
  strike: nothing,
  watchDocument: ({ watch, path, known }: Arguments) => ({
    watch: checkCount(watch, 'A watch'),
    path: checkDocumentPath(path),
    known: known == null ? undefined : checkCount(known, 'A version'),
  }),
  watchQuery: ({ watch, query, known }: Arguments) => ({
    watch: checkCount(watch, 'A watch'),
    query: checkQuery(query),
    known: checkKnown(known),
  }),
  unwatch: ({ watch }: Arguments) => ({ watch: checkCount(watch, 'A watch') }),

  // Functions
  call: ({ name, data = null }: Arguments) => {
    checkValue(data);
    return { name: checkText(name, 'A function name', 100), data: data as StoredValue };
  },

  // Presence
  setNode: pathAndNode,
  onDisconnect: pathAndNode,
  watchNode: nodePath,
  unwatchNode: nodePath,
  goOffline: nothing,

  // Other
  fileAddress: ({ path }: Arguments) => ({ path: checkText(path, 'A path') }),
  config: nothing,
  events: ({ events }: Arguments) => ({ events: checkList(events, 'Events', maxEvents).map(checkEvent) }),
} satisfies Readonly<Record<string, (request: Arguments) => object>>;

type Readers = typeof readers;
export type Operation = keyof Readers;

/** The checked arguments of an operation. */
export type RequestOf<Name extends Operation> = ReturnType<Readers[Name]> & {
  /** Globally unique. A request that is sent again has the same id and isn't processed again. */
  readonly id: string;
};

export type Request = { [Name in Operation]: readonly [Name, RequestOf<Name>] }[Operation];

/** Counts without parsing: lists, maps and the commas in them. Long texts are skipped at once. */
function hasTooManyValues(text: string): boolean {
  let count = 0;
  for (const sign of [',', '[', '{']) {
    for (let at = text.indexOf(sign); at >= 0; at = text.indexOf(sign, at + 1)) {
      if (++count > maxValues) return true;
    }
  }
  return false;
}

/** Parses a message and checks only its id, so that even an invalid request gets a response. */
export function openMessage(text: string): Arguments & { readonly id: string } {
  if (hasTooManyValues(text)) refuse('The message has too many values');
  let message: unknown;
  try {
    message = fromText(text);
  } catch {
    refuse('The message is not readable');
  }
  if (!isStoredMap(message)) refuse('The message is not a request');
  return { ...message, id: checkText(message.id, 'A request id', 100) };
}

export function readRequest(message: Arguments & { readonly id: string }, playerId: string): Request {
  const { op, id, player } = message;
  // A copy that was sent before a sign-in may arrive after it. Reads and older games don't say who asks.
  if (typeof player === 'string' && player !== playerId) {
    throw new BackendError('unauthenticated', 'Somebody else is signed in');
  }
  if (typeof op !== 'string' || !Object.hasOwn(readers, op)) refuse('There is no such operation');
  const name = op as Operation;
  return [name, { ...readers[name](message), id }] as Request;
}
