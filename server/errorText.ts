import { BackendError } from '../src/backend/BackendError';
import { type ErrorText, rulesVersion } from '../src/backend/shared/protocol';

/** What a client is told of a failure. A fault of the server is logged here and not described to others. */
export function errorText(error: unknown): ErrorText {
  if (error instanceof BackendError) {
    return { code: error.code, message: error.message, details: error.details };
  }
  console.error('The backend failed', error);
  // A full disk, for example: the same request can be carried out later.
  if (
    /^SQLITE_(FULL|IOERR|BUSY|READONLY|CANTOPEN)/.test(String((error as { code?: unknown } | null)?.code))
  ) {
    return { code: 'unavailable', message: 'The backend cannot store anything now' };
  }
  return { code: 'internal', message: 'The backend failed' };
}

/** A game that goes by other rules isn't told that its player may not: the next version of it, or of this, can. */
export function refusalText(error: unknown, version: number): ErrorText {
  const text = errorText(error);
  if (text.code !== 'permission-denied' || text.details || version === rulesVersion) return text;
  return version < rulesVersion
    ? { code: 'outdated', message: 'The rules have changed since this version of the game' }
    : { code: 'unavailable', message: 'The backend has not been updated yet' };
}

/** What browsers are told outside the line. */
export const statusOf: Readonly<Record<string, number>> = {
  'invalid-argument': 400,
  unauthenticated: 401,
  'permission-denied': 403,
  'not-found': 404,
  'resource-exhausted': 413,
  unavailable: 503,
};
