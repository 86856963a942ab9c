import type { ReactNode } from 'react';
import { FitText } from './FitText';
import styles from './HeaderPill.module.css';

interface HeaderPillProps {
  /** Design pixels, following the screen's height. */
  readonly height?: number;
  readonly children: ReactNode;
  readonly className?: string;
}

/** The violet pill above a board. What stands in it shrinks rather than being cut off. */
export function HeaderPill({ height = 36, children, className = '' }: HeaderPillProps) {
  return (
    <h1 className={`${styles.pill} ${className}`} style={{ height: `calc(${height} * var(--hu))` }}>
      <FitText className={styles.content}>{children}</FitText>
    </h1>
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
