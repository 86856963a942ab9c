import styles from './GettingReadyLabel.module.css';

/** "Getting Ready" with dots that count up; hidden dots keep their room, so the text stands still. */
export function GettingReadyLabel() {
  return (
    <div className={styles.label} role="status" aria-label="Getting Ready">
      Getting Ready<i>.</i>
      <i>.</i>
      <i>.</i>
    </div>
  );
}
