import { BackendError, type BackendErrorCode } from '../BackendError';
import type { ErrorText } from '../shared/protocol';

/** Error codes of the project's services, which each have their own. */
const codes: Readonly<Record<string, BackendErrorCode>> = {
  unavailable: 'unavailable',
  cancelled: 'unavailable',
  'network-request-failed': 'unavailable',
  'retry-limit-exceeded': 'unavailable',
  'client-offline': 'unavailable',
  'fetch-client-network': 'unavailable',
  'deadline-exceeded': 'deadline-exceeded',
  'fetch-timeout': 'deadline-exceeded',
  unauthenticated: 'unauthenticated',
  'invalid-credential': 'unauthenticated',
  'missing-or-invalid-nonce': 'unauthenticated',
  'user-token-expired': 'unauthenticated',
  'requires-recent-login': 'unauthenticated',
  'permission-denied': 'permission-denied',
  permission_denied: 'permission-denied',
  unauthorized: 'permission-denied',
  'operation-not-allowed': 'permission-denied',
  'user-disabled': 'permission-denied',
  'not-found': 'not-found',
  'object-not-found': 'not-found',
  'already-exists': 'already-exists',
  'credential-already-in-use': 'already-exists',
  'provider-already-linked': 'already-exists',
  'account-exists-with-different-credential': 'already-exists',
  'email-already-in-use': 'already-exists',
  'invalid-argument': 'invalid-argument',
  'out-of-range': 'invalid-argument',
  'failed-precondition': 'failed-precondition',
  aborted: 'aborted',
  'resource-exhausted': 'resource-exhausted',
  'quota-exceeded': 'resource-exhausted',
  'too-many-requests': 'resource-exhausted',
};

/** Converts an error of the project to a `BackendError`. Returns other errors unchanged. */
export function translateError(error: unknown): unknown {
  if (!(error instanceof Error) || error instanceof BackendError) return error;
  const { name, code, details } = error as Partial<BackendError>;
  const word =
    String(code ?? '')
      .toLowerCase()
      .split('/')
      .at(-1) ?? '';
  const known = codes[word];
  if (!known && String(name) !== 'FirebaseError') return error;
  return new BackendError(known ?? 'internal', error.message, details);
}

/** Waits for a call to the project and converts its errors to `BackendError`. */
export async function withTranslatedErrors<Answer>(asked: Promise<Answer>): Promise<Answer> {
  try {
    return await asked;
  } catch (error) {
    throw translateError(error);
  }
}

export const signedOut = () => new BackendError('unauthenticated', 'Nobody is signed in');

/**
 * Returns the error for `ServerConnection`. The project answers `permission-denied` to signed-out users, too; here
 * they get `unauthenticated`.
 */
export function refusalText(error: unknown, playerId: string): ErrorText {
  const refusal = translateError(error);
  if (!(refusal instanceof BackendError)) {
    console.error('The hosted project failed', error);
    return { code: 'internal', message: 'The project failed' };
  }
  const { code, message, details } =
    refusal.code === 'permission-denied' && !playerId ? signedOut() : refusal;
  return { code, message, details };
}
