import { BackendError } from '../../backend/BackendError';

/**
 * Returns true if the backend refused because the player has reached the limit, e.g. by joining another group on
 * another phone at the same time.
 */
export const isOverLimit = (error: unknown): boolean =>
  error instanceof BackendError && error.details === 'limit';
