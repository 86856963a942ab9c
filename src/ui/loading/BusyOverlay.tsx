import { useCover } from '../overlays/useCover';
import styles from './BusyOverlay.module.css';
import { LoadingSpinner } from './LoadingSpinner';

/** Covers a page while a turn is being sent or saved. */
export function BusyOverlay({ text }: { text: string }) {
  return (
    <div ref={useCover()} className={styles.overlay}>
      <LoadingSpinner caption={text} />
    </div>
  );
}
