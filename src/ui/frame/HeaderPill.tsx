import type { ReactNode } from 'react';
import { FitText } from './FitText';
import styles from './HeaderPill.module.css';

interface HeaderPillProps {
  /** Design pixels; scales with the screen's height. */
  readonly height?: number;
  readonly children: ReactNode;
  readonly className?: string;
}

/** The violet pill above a board. Long text in it shrinks. */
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
  /** Shown highlighted. */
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
