import type { ReactNode } from 'react';
import styles from './ModalSheetShell.module.css';
import { useClose } from './useClose';

/** A sheet with a strip that closes it, and round upper corners. */
export function ModalSheetShell({ children }: { children: ReactNode }) {
  const close = useClose();
  return (
    <div className={styles.shell}>
      <button type="button" className={styles.strip} aria-label="Close" onClick={() => close()} />
      <div className={styles.content}>{children}</div>
    </div>
  );
}
