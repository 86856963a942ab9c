import { useTimePassed } from '../../state/useTimePassed';
import { PlainNotice } from './PlainNotice';
import { reloadGame } from './reloadGame';

/** Milliseconds until the button appears. */
const retryDelay = 10_000;

/**
 * Offers to reload the game when loading takes long. The browser doesn't request a script again while the first request
 * hangs.
 */
export function SlowLoading() {
  if (!useTimePassed(retryDelay)) return null;
  return <PlainNotice text="This takes longer than usual." onRetry={reloadGame} />;
}
