import styles from './GettingReadyLabel.module.css';

/** "Getting Ready" with animated dots. Hidden dots take up space, so that the text doesn't move. */
export function GettingReadyLabel() {
  return (
    <div className={styles.label} role="status" aria-label="Getting Ready">
      Getting Ready<i>.</i>
      <i>.</i>
      <i>.</i>
    </div>
  );
}
