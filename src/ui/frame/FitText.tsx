import { type ReactNode, useLayoutEffect, useRef } from 'react';
import styles from './FitText.module.css';

interface FitTextProps {
  readonly children: ReactNode;
  readonly className?: string;
}

/** One centred line of text, which shrinks when it is too long. */
export function FitText({ children, className = '' }: FitTextProps) {
  const line = useRef<HTMLSpanElement>(null);
  useLayoutEffect(() => {
    const text = line.current;
    const room = text?.parentElement;
    if (!text || !room) return;
    const fit = () => {
      text.style.scale = String(Math.min(1, room.clientWidth / Math.max(1, text.offsetWidth)));
    };
    const watch = new ResizeObserver(fit);
    watch.observe(room);
    watch.observe(text);
    return () => watch.disconnect();
  }, []);
  return (
    <span className={`${styles.room} ${className}`}>
      <span ref={line} className={styles.line}>
        {children}
      </span>
    </span>
  );
}
