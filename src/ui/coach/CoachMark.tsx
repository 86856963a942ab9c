import type { CSSProperties, ReactNode } from 'react';
import styles from './CoachMark.module.css';

interface Box {
  readonly x: number;
  readonly y: number;
  readonly width: number;
  readonly height: number;
}

/** Darkens the stage around one element, which stays lit. `target` in screen pixels of the stage. */
export function CoachMarkDim({ target }: { target: Box }) {
  const { x, y, width, height } = target;
  return (
    <div className={styles.dim}>
      <div className={styles.lit} style={{ left: x, top: y, width, height }} />
    </div>
  );
}

interface CoachBubbleShapeProps {
  /** Where the tail stands: -1 is the left or upper edge, 1 the right or lower one. Without it there is no tail. */
  readonly tail?: { readonly x: number; readonly y: number };
  readonly children: ReactNode;
  readonly className?: string;
}

/** The violet speech bubble of coach marks. */
export function CoachBubbleShape({ tail, children, className = '' }: CoachBubbleShapeProps) {
  const place = tail && {
    left: `${((tail.x + 1) / 2) * 100}%`,
    top: `${((tail.y + 1) / 2) * 100}%`,
    '--turn': tail.y >= 0 ? 1 : -1,
  };
  return (
    <div className={`${styles.bubble} ${className}`}>
      {place && <i className={styles.tail} style={place as CSSProperties} />}
      {children}
    </div>
  );
}
