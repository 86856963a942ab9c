import { type MouseEvent, useState } from 'react';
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
  const [isTrying, setTrying] = useState(false);
  const tryAgain = async ({ currentTarget }: MouseEvent) => {
    setTrying(true);
    // What was slow may have arrived in the meantime.
    await reloadGame(() => currentTarget.isConnected);
    setTrying(false);
  };
  if (!useTimePassed(retryDelay)) return null;
  return (
    <PlainNotice text="This takes longer than usual.">
      <button type="button" disabled={isTrying} onClick={tryAgain}>
        Try Again
      </button>
    </PlainNotice>
  );
}
