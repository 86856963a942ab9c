import { useEffect, useState } from 'react';
import { ScreenBackground } from '../ui/frame/ScreenBackground';
import { LoadingSpinner } from '../ui/loading/LoadingSpinner';
import styles from './PageFallback.module.css';

/** Milliseconds until the spinner appears, and until a button to retry does. */
const spinnerDelay = 400;
const retryDelay = 10_000;

/** Shown while a page's code is loading. */
export function PageFallback() {
  const [wait, setWait] = useState<'short' | 'late' | 'long'>('short');
  useEffect(() => {
    const timers = [setTimeout(setWait, spinnerDelay, 'late'), setTimeout(setWait, retryDelay, 'long')];
    return () => timers.forEach(clearTimeout);
  }, []);
  return (
    <ScreenBackground className={styles.waiting}>
      {wait !== 'short' && <LoadingSpinner />}
      {wait === 'long' && (
        <div className={styles.retry} role="alert">
          This takes longer than usual.
          {/* The browser doesn't request a script again while the first request hangs, so the game is reloaded. */}
          <button type="button" onClick={() => location.reload()}>
            Try Again
          </button>
        </div>
      )}
    </ScreenBackground>
  );
}
