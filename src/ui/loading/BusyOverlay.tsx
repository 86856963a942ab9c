import { useCover } from '../overlays/useCover';
import styles from './BusyOverlay.module.css';
import { LoadingSpinner } from './LoadingSpinner';

/** Covers a page while a turn is being sent or saved. */
export function BusyOverlay({ text }: { text: string }) {
  return (
    <div ref={useCover()} className={styles.overlay} data-blackout>
      <LoadingSpinner caption={text} />
    </div>
  );
}

/** True while one covers the page on top, also when React renders what takes its place. */
export const isPageDark = (): boolean =>
  document.querySelector('[data-route]:not([data-covered]) [data-blackout]') !== null;
