import { LoadingSpinner } from './LoadingSpinner';
import styles from './WaitingOverlay.module.css';

/** Blurs the screen behind it until the work is done. Show it with `showPopup`, or inside a page. */
export function WaitingOverlay({ message }: { message?: string }) {
  return (
    <div className={styles.page}>
      <LoadingSpinner />
      {message && <p>{message}</p>}
    </div>
  );
}
