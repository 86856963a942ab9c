import type { CSSProperties, ReactNode } from 'react';
import styles from './CoachMark.module.css';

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
