import type { AccountUser, PushMessage } from '../Backend';
import type { BackendErrorCode } from '../BackendError';
import type { DocumentPath, StoredMap } from '../Documents';

/** Messages between the game and the backend. */

/** All the backend's URLs start with this path. */
export const basePath = '/backend';

/**
 * Version of the rules about what may be written. Raise it with every change to them, even if a kind of document only
 * gets a new field. It prevents wrong refusals: an older game that is refused asks the player to update, and writes
 * of a newer game wait on the phone until the backend is updated.
 */
export const rulesVersion = 3;

/** Cookie that tells the game that the server has a copy of a session. */
export const sessionMark = 'session_kept';

/** Maximum size in bytes of a document's text, and of a message and a file. */
export const documentLimit = 1024 * 1024;
export const messageLimit = 8 * 1024 * 1024;
export const fileLimit = 8 * 1024 * 1024;
/**
 * Returns the milliseconds to wait for an upload, enough for the slowest connection that is still supported: one with ten
 * bytes per millisecond, of which the rest of the game takes half.
 */
export const uploadTime = (size: number): number => 10_000 + Math.ceil(size / 5);

/** Changes for a client's watches, caused by a commit or by opening a watch. */
export interface Changes {
  /** Changed documents. Missing ones have version 0 and the data null. */
  readonly documents: ReadonlyArray<readonly [path: string, version: number, data: StoredMap | null]>;
  readonly queries: ReadonlyArray<readonly [watch: number, change: MembershipChange]>;
  /** Watches that the server has ended, because the player may no longer read the documents. */
  readonly refused?: ReadonlyArray<readonly [watch: number, error: ErrorText]>;
}

export interface MembershipChange {
  /** All ids of the result. Sent when the watch is opened. */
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
  /** The id of the request that this responds to. */
  readonly id?: string;
  readonly result?: unknown;
  readonly error?: ErrorText;
  readonly changes?: Changes;
  readonly node?: { readonly path: string; readonly value: StoredMap | null };
  readonly push?: PushMessage;
  readonly configChanged?: readonly string[];
  /** True if the next message belongs to the same update. */
  readonly isPart?: boolean;
}

/**
 * Begins each piece of a long message, and ends the message when it stands alone. A phone on a slow connection sees by the
 * pieces that the message is on its way.
 */
export const pieceMark = '+';

/** The backend's time in milliseconds. Part of the responses to greetings and pings. */
export interface ServerClock {
  readonly time: number;
}

/** The response to a greeting, with the signed-in user. */
export interface Welcome extends AccountUser, ServerClock {}

/** The response of a hosted project's functions to one request. */
export interface HostedResponse extends Pick<ServerMessage, 'id' | 'result' | 'error'> {
  /** True if the request has changed documents. The phone soon receives them together with the request's receipt. */
  readonly isStored?: boolean;
}

/** Path of the receipt that a hosted project stores for a processed request. */
export const receiptPath = (playerId: string, requestId: string): DocumentPath => [
  'requests',
  playerId,
  'carried',
  requestId,
];

const letters = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789';

/** Returns a random id of letters and digits. */
export function randomId(length = 20): string {
  let id = '';
  while (id.length < length) {
    for (const byte of crypto.getRandomValues(new Uint8Array(length * 2))) {
      // Larger bytes are skipped, or some characters would be more likely.
      if (byte < 248 && id.length < length) id += letters[byte % 62];
    }
  }
  return id;
}
