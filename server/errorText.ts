import { BackendError } from '../src/backend/BackendError';
import { type ErrorText, rulesVersion } from '../src/backend/shared/protocol';
import { isTemporary, logFailure } from './storageTrouble';

/** Converts an error for the client. Internal errors are logged here, and the client gets no details. */
export function errorText(error: unknown): ErrorText {
  if (error instanceof BackendError) {
    return { code: error.code, message: error.message, details: error.details };
  }
  logFailure('The backend failed', error);
  if (isTemporary(error)) {
    return { code: 'unavailable', message: 'The backend cannot store anything now' };
  }
  return { code: 'internal', message: 'The backend failed' };
}

/**
 * Like `errorText`, but replaces `permission-denied` if game and backend have different versions of the rules: after
 * an update of either, the same request may be allowed.
 */
export function refusalText(error: unknown, version: number): ErrorText {
  const text = errorText(error);
  if (text.code !== 'permission-denied' || text.details || version === rulesVersion) return text;
  return version < rulesVersion
    ? { code: 'outdated', message: 'The rules have changed since this version of the game' }
    : { code: 'unavailable', message: 'The backend has not been updated yet' };
}

/** HTTP status codes for requests outside of the WebSocket. */
export const statusOf: Readonly<Record<string, number>> = {
  'invalid-argument': 400,
  unauthenticated: 401,
  'permission-denied': 403,
  'not-found': 404,
  'resource-exhausted': 413,
  unavailable: 503,
};
