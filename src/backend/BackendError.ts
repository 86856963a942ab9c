export type BackendErrorCode =
  | 'unavailable'
  | 'deadline-exceeded'
  | 'unauthenticated'
  | 'permission-denied'
  | 'not-found'
  | 'already-exists'
  | 'invalid-argument'
  | 'failed-precondition'
  | 'aborted'
  | 'resource-exhausted'
  /** Refused by rules that are newer than this version of the game. */
  | 'outdated'
  | 'internal';

/** An error from the backend, or a failure to reach it. */
export class BackendError extends Error {
  override readonly name = 'BackendError';
  constructor(
    readonly code: BackendErrorCode,
    message: string,
    readonly details?: unknown,
  ) {
    super(message);
  }
}

/** True if the backend could not be reached, so that the same request may work later. */
export const isNetworkFailure = (error: unknown): boolean =>
  error instanceof BackendError && (error.code === 'unavailable' || error.code === 'deadline-exceeded');
