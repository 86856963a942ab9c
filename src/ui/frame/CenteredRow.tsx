import type { ReactNode } from 'react';
import styles from './CenteredRow.module.css';

/** Centres its children in a row over the full width. The gap is in design pixels. */
export function CenteredRow({ children, gap = 0 }: { children: ReactNode; gap?: number }) {
  return (
    <div className={styles.row} style={gap ? { gap: `calc(${gap} * var(--u))` } : undefined}>
      {children}
    </div>
  );
}
