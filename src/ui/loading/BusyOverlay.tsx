import styles from './BusyOverlay.module.css';
import { LoadingSpinner } from './LoadingSpinner';

/** Covers a page while a turn is on its way: "Sending", "Saving". */
export function BusyOverlay({ text }: { text: string }) {
  return (
    <div className={styles.overlay}>
      <LoadingSpinner caption={text} />
    </div>
  );
}
