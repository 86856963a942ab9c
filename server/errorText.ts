import { BackendError } from '../src/backend/BackendError';
import type { ErrorText } from '../src/backend/shared/protocol';

/** What a client is told of a failure. A fault of the server is logged here and not described to others. */
export function errorText(error: unknown): ErrorText {
  if (error instanceof BackendError) {
    return { code: error.code, message: error.message, details: error.details };
  }
  console.error('The backend failed', error);
  return { code: 'internal', message: 'The backend failed' };
}
