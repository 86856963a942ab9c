import { BackendError } from '../../backend/BackendError';

/** The player has come into another group on another phone at the same moment. */
export const isOverLimit = (error: unknown): boolean =>
  error instanceof BackendError && error.details === 'limit';
