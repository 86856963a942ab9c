import { type ReactNode, useLayoutEffect, useRef } from 'react';
import styles from './LongText.module.css';

const smallest = 0.65;

/** A name or title on one line. A long one shrinks a little before it ends in dots. */
export function LongText({ children }: { readonly children: ReactNode }) {
  const line = useRef<HTMLSpanElement>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another text has another length
  useLayoutEffect(() => {
    const { clientWidth: room, firstElementChild } = line.current!;
    const { style } = firstElementChild as HTMLElement;
    style.fontSize = '';
    const length = line.current!.scrollWidth;
    if (length > room) style.fontSize = `${Math.max(smallest, (room - 1) / length)}em`;
  }, [children]);
  return (
    <span ref={line} className={styles.line}>
      <span>{children}</span>
    </span>
  );
}
