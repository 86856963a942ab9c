import type { ReactNode } from 'react';
import styles from './ModalSheetShell.module.css';
import { useClose } from './useClose';

/** A strip that closes the sheet, and below it the content with round upper corners. */
export function ModalSheetShell({ children }: { children: ReactNode }) {
  const close = useClose();
  return (
    <div className={styles.shell}>
      <button type="button" className={styles.strip} aria-label="Close" onClick={() => close()} />
      <div className={styles.content}>{children}</div>
    </div>
  );
}
