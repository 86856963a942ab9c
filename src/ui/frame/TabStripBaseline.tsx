import type { CSSProperties } from 'react';
import styles from './TabStripBaseline.module.css';

/** The thin line under two tabs. It is left out under the selected one, which so joins the page below. */
export function TabStripBaseline({ selectedIndex }: { selectedIndex: 0 | 1 }) {
  return <i className={styles.line} style={{ '--selected': selectedIndex } as CSSProperties} />;
}
