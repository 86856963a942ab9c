import type { CSSProperties, ReactNode } from 'react';
import styles from './AppText.module.css';

interface AppTextProps {
  readonly children: ReactNode;
  /** Design pixels. */
  readonly size?: number;
  readonly weight?: number;
  readonly color?: string;
  readonly align?: CSSProperties['textAlign'];
  /** Longer text is cut off with an ellipsis. */
  readonly maxLines?: number;
  readonly className?: string;
  readonly style?: CSSProperties;
}

/** Text in the game's style: white, 14 design pixels and regular by default. */
export function AppText({
  children,
  size = 14,
  weight = 400,
  color = '#fff',
  align,
  maxLines,
  className = '',
  style,
}: AppTextProps) {
  return (
    <span
      className={`${maxLines ? styles.cut : styles.text} ${className}`}
      style={{
        fontSize: `calc(${size} * var(--u))`,
        fontWeight: weight,
        color,
        textAlign: align,
        WebkitLineClamp: maxLines,
        ...style,
      }}
    >
      {children}
    </span>
  );
}
