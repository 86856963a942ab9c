import type { CSSProperties } from 'react';
import styles from './TabStripBaseline.module.css';

/** The hairline under a strip of two tabs; it leaves out the selected one, which so joins the page below. */
export function TabStripBaseline({ selectedIndex }: { selectedIndex: 0 | 1 }) {
  return <i className={styles.line} style={{ '--selected': selectedIndex } as CSSProperties} />;
}
