import { useEffect, useState } from 'react';
import { delayed } from '../../state/waits';
import styles from './SlowLoading.module.css';

/** Milliseconds until the button appears. */
const retryDelay = 10_000;

/**
 * Offers to reload the game when loading takes long. The browser doesn't request a script again while the first request
 * hangs.
 */
export function SlowLoading() {
  const [isSlow, setSlow] = useState(false);
  useEffect(() => delayed(retryDelay, () => setSlow(true)), []);
  if (!isSlow) return null;
  return (
    <div className={styles.retry} role="alert">
      This takes longer than usual.
      <button type="button" onClick={() => location.reload()}>
        Try Again
      </button>
    </div>
  );
}
