import { type ReactNode, useLayoutEffect, useRef } from 'react';
import { inNextFrame } from '../../state/waits';
import styles from './LongText.module.css';

const smallest = 0.65;

/** A name or title on one line. A long one shrinks a little before it ends in dots. */
export function LongText({ children }: { readonly children: ReactNode }) {
  const line = useRef<HTMLSpanElement>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another text has another length
  useLayoutEffect(() => {
    const room = line.current!;
    let width = shrink(room);
    let cancel = () => {};
    const watch = new ResizeObserver(() => {
      if (room.clientWidth === width) return;
      cancel = inNextFrame(() => {
        width = shrink(room);
      });
    });
    watch.observe(room);
    return () => {
      watch.disconnect();
      cancel();
    };
  }, [children]);
  return (
    <span ref={line} className={styles.line}>
      <span>{children}</span>
    </span>
  );
}

/** Answers how wide the room is without the text's help. */
function shrink(room: HTMLElement): number {
  const { style } = room.firstElementChild as HTMLElement;
  style.fontSize = '';
  const { clientWidth, scrollWidth } = room;
  if (scrollWidth > clientWidth) style.fontSize = `${Math.max(smallest, (clientWidth - 1) / scrollWidth)}em`;
  return clientWidth;
}
