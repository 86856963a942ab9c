import { useEffect, useState } from 'react';
import { ScreenBackground } from '../ui/frame/ScreenBackground';
import { LoadingSpinner } from '../ui/loading/LoadingSpinner';
import styles from './PageFallback.module.css';

/** Milliseconds without the page: first the spinner shows, then another try is offered. */
const spinnerDelay = 400;
const longTime = 10_000;

/** Stands in while a page's code arrives. */
export function PageFallback() {
  const [wait, setWait] = useState<'short' | 'late' | 'long'>('short');
  useEffect(() => {
    const timers = [setTimeout(setWait, spinnerDelay, 'late'), setTimeout(setWait, longTime, 'long')];
    return () => timers.forEach(clearTimeout);
  }, []);
  return (
    <ScreenBackground className={styles.waiting}>
      {wait !== 'short' && <LoadingSpinner />}
      {wait === 'long' && (
        <div className={styles.retry} role="alert">
          This takes longer than usual.
          {/* Code that hangs can't be asked for twice in one run. */}
          <button type="button" onClick={() => location.reload()}>
            Try Again
          </button>
        </div>
      )}
    </ScreenBackground>
  );
}
