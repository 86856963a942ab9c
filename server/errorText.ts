import { BackendError } from '../src/backend/BackendError';
import type { ErrorText } from '../src/backend/shared/protocol';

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
