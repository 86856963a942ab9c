import { type ReactNode, useLayoutEffect, useRef } from 'react';
import styles from './HeaderPill.module.css';

interface HeaderPillProps {
  /** Design pixels, following the screen's height. */
  readonly height?: number;
  readonly children: ReactNode;
  readonly className?: string;
}

/** The violet pill above a board. What stands in it shrinks rather than being cut off. */
export function HeaderPill({ height = 36, children, className = '' }: HeaderPillProps) {
  const content = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    const inner = content.current;
    const pill = inner?.parentElement;
    if (!inner || !pill) return;
    const fit = () => {
      const { paddingLeft, paddingRight } = getComputedStyle(pill);
      const room = pill.clientWidth - Number.parseFloat(paddingLeft) - Number.parseFloat(paddingRight);
      inner.style.scale = String(Math.min(1, room / Math.max(1, inner.offsetWidth)));
    };
    const watch = new ResizeObserver(fit);
    watch.observe(pill);
    watch.observe(inner);
    return () => watch.disconnect();
  }, []);
  return (
    <div className={`${styles.pill} ${className}`} style={{ height: `calc(${height} * var(--hu))` }}>
      <div ref={content} className={styles.content}>
        {children}
      </div>
    </div>
  );
}

interface GuessingHeaderProps {
  readonly height?: number;
  readonly before: string;
  /** Stands out. */
  readonly name: string;
  readonly after: string;
}

/** "You are guessing … 's drawing" */
export function GuessingHeader({ height, before, name, after }: GuessingHeaderProps) {
  return (
    <HeaderPill height={height}>
      {before} <b>{name}</b>
      {after.startsWith("'") ? after : ` ${after}`}
    </HeaderPill>
  );
}
