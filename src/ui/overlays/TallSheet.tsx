import type { ReactNode } from 'react';
import styles from './TallSheet.module.css';
import { useClose } from './useClose';

interface TallSheetProps {
  readonly title: string;
  readonly children: ReactNode;
}

/** A light sheet as high as the screen; its content scrolls, and a tap on its grip closes it. */
export function TallSheet({ title, children }: TallSheetProps) {
  const close = useClose();
  return (
    <div className={styles.sheet}>
      <button type="button" className={styles.grip} aria-label="Close" onClick={() => close()} />
      <h1>{title}</h1>
      <div className={styles.scroller}>{children}</div>
    </div>
  );
}
