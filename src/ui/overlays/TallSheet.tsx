import type { ReactNode } from 'react';
import { SheetGrip } from './SheetGrip';
import styles from './TallSheet.module.css';

interface TallSheetProps {
  readonly title: string;
  readonly children: ReactNode;
}

/** A light sheet as high as the screen; its content scrolls, and a tap on its grip closes it. */
export function TallSheet({ title, children }: TallSheetProps) {
  return (
    <div className={styles.sheet}>
      <SheetGrip />
      <h1>{title}</h1>
      <div className={styles.scroller}>{children}</div>
    </div>
  );
}
