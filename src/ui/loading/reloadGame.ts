import { showToast } from '../overlays/toasts';

/** Milliseconds. */
const answerTimeout = 5000;

/**
 * Loads the game anew if its server answers, and returns whether it does. Without a connection the browser would replace
 * the game with its own error page.
 */
export async function reloadGame(): Promise<boolean> {
  const isReachable = await fetch(location.pathname, {
    cache: 'no-store',
    signal: AbortSignal.timeout(answerTimeout),
  }).then(
    ({ ok }) => ok,
    () => false,
  );
  if (isReachable) location.reload();
  else showToast('No connection. Please try again.');
  return isReachable;
}
