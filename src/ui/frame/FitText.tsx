import { type ReactNode, useLayoutEffect, useRef } from 'react';
import styles from './FitText.module.css';

interface FitTextProps {
  readonly children: ReactNode;
  readonly className?: string;
  /** Begins the text where lines begin, and doesn't centre it. */
  readonly atStart?: boolean;
}

/** Centred text that breaks no line by itself. It shrinks when it is too wide, or too high for the element around it. */
export function FitText({ children, className = '', atStart }: FitTextProps) {
  const line = useRef<HTMLSpanElement>(null);
  useLayoutEffect(() => {
    const text = line.current;
    const room = text?.parentElement;
    if (!text || !room) return;
    const fit = () => {
      const width = room.clientWidth / Math.max(1, text.offsetWidth);
      // Inline elements have no height of their own.
      const height = (room.parentElement?.clientHeight || Infinity) / Math.max(1, text.offsetHeight);
      const fitting = Math.min(width, height);
      const scale = fitting < 1 ? String(fitting) : '';
      // Each change makes the browser compute its styles again before the next text is measured.
      if (text.style.scale !== scale) text.style.scale = scale;
    };
    const watch = new ResizeObserver(fit);
    watch.observe(room);
    watch.observe(text);
    return () => watch.disconnect();
  }, []);
  return (
    <span className={`${styles.room} ${className}`} data-at-start={atStart}>
      <span ref={line} className={styles.line}>
        {children}
      </span>
    </span>
  );
}
