import type { ReactNode, TouchEvent } from 'react';
import { SheetGrip } from './SheetGrip';
import styles from './TallSheet.module.css';

interface TallSheetProps {
  readonly title: string;
  readonly children: ReactNode;
}

/** Closes the keyboard when the player scrolls, to make space for the content. */
function closeKeyboard({ target }: TouchEvent): void {
  const field = document.activeElement;
  if (field instanceof HTMLInputElement && field !== target) field.blur();
}

/** A light sheet as high as the screen. Its content scrolls; a tap on the grip closes it. */
export function TallSheet({ title, children }: TallSheetProps) {
  return (
    <div className={styles.sheet}>
      <SheetGrip />
      <h1>{title}</h1>
      <div className={styles.scroller} onTouchMove={closeKeyboard}>
        {children}
      </div>
    </div>
  );
}
