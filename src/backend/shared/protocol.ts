import type { AccountUser, PushMessage } from '../Backend';
import type { BackendErrorCode } from '../BackendError';
import type { DocumentPath, StoredMap } from '../Documents';

/** What runs over the line between the game and the local backend. */

/** Everything of the backend stands under this path of the server. */
export const basePath = '/backend';

/**
 * Game and backend agree on what may be written, and how. Whoever changes that raises this number, also when a kind's
 * table only grows. Nobody is then told that they may not: where yesterday's game is refused, players are asked to
 * update, and what tomorrow's game writes waits on the phone until the backend knows it, too.
 */
export const rulesVersion = 2;

/** The cookie by which the game sees whose session the server has a copy of. */
export const sessionMark = 'session_kept';

/** A document holds at most this many bytes of text, a message this many. */
export const documentLimit = 1024 * 1024;
export const messageLimit = 8 * 1024 * 1024;
export const fileLimit = 8 * 1024 * 1024;
/** Milliseconds for which the game waits until a file is stored, on the slowest line that may still do it. */
export const uploadTime = (size: number): number => 10_000 + Math.ceil(size / 20);

/** What changed for the watches of one client by one commit, or by opening a watch. */
export interface Changes {
  /** Documents by joined path, with version 0 and null when missing. */
  readonly documents: ReadonlyArray<readonly [path: string, version: number, data: StoredMap | null]>;
  readonly queries: ReadonlyArray<readonly [watch: number, change: MembershipChange]>;
  /** Watches that the server ended, because what they watch may not be read any more. */
  readonly refused?: ReadonlyArray<readonly [watch: number, error: ErrorText]>;
}

export interface MembershipChange {
  /** All ids of the result, when the watch was opened. */
  readonly all?: readonly string[];
  readonly added?: readonly string[];
  readonly removed?: readonly string[];
}

export interface ErrorText {
  readonly code: BackendErrorCode;
  readonly message: string;
  readonly details?: unknown;
}

export interface ServerMessage {
  /** The request that this answers. */
  readonly id?: string;
  readonly result?: unknown;
  readonly error?: ErrorText;
  readonly changes?: Changes;
  readonly node?: { readonly path: string; readonly value: StoredMap | null };
  readonly push?: PushMessage;
  readonly configChanged?: readonly string[];
}

/** The backend's time in milliseconds, as greetings and pings are answered. */
export interface ServerClock {
  readonly time: number;
}

/** The answer to a greeting also says who is signed in. */
export interface Welcome extends AccountUser, ServerClock {}

/** What a hosted project's own functions answer to one request. */
export interface HostedResponse extends Pick<ServerMessage, 'id' | 'result' | 'error'> {
  /** It has changed documents: the phone sees them soon, and then the request's receipt too. */
  readonly isStored?: boolean;
}

/** Where a phone sees that a hosted project has carried out its request. */
export const receiptPath = (playerId: string, requestId: string): DocumentPath => [
  'requests',
  playerId,
  'carried',
  requestId,
];

const letters = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789';

/** A random id of letters and digits, 20 long unless told otherwise. */
export function randomId(length = 20): string {
  let id = '';
  while (id.length < length) {
    for (const byte of crypto.getRandomValues(new Uint8Array(length * 2))) {
      // Bytes over 247 would favour some letters.
      if (byte < 248 && id.length < length) id += letters[byte % 62];
    }
  }
  return id;
}
