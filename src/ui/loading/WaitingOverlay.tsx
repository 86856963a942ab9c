import { useCover } from '../overlays/useCover';
import { LoadingSpinner } from './LoadingSpinner';
import styles from './WaitingOverlay.module.css';

/** Blurs the screen behind it. Used inside a page, or above one through `showWaiting`. */
export function WaitingOverlay({ message }: { message?: string }) {
  return (
    <div ref={useCover()} className={styles.page}>
      <LoadingSpinner />
      {message && <p>{message}</p>}
    </div>
  );
}
