import { BackendError } from '../../backend/BackendError';

/** Returns whether a sign-in failed because the player doesn't allow tracking, which Facebook requires on iPhones. */
export function isTrackingRefused(error: unknown): boolean {
  if (error instanceof BackendError) return error.details === 'tracking';
  return error instanceof Error && isTrackingRefused(error.cause);
}

export const trackingRefusedText =
  "Facebook needs your permission to track. You can allow it in your phone's settings.";
