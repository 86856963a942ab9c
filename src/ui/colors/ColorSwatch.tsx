import type { CSSProperties } from 'react';
import styles from './ColorSwatch.module.css';

/** Returns a 32-bit ARGB colour as `#rrggbb`. The alpha is dropped, since paint is always opaque. */
export function hexColor(argb: number): string {
  return `#${(argb & 0xffffff).toString(16).padStart(6, '0')}`;
}

interface ColorSwatchProps {
  /** 32-bit ARGB. */
  readonly color: number;
  /** Design pixels. */
  readonly size?: number;
  readonly className?: string;
  readonly style?: CSSProperties;
}

/** A drop of paint. */
export function ColorSwatch({ color, size = 34, className = '', style }: ColorSwatchProps) {
  const side = `calc(${size} * var(--u))`;
  return (
    <svg
      className={`${styles.swatch} ${className}`}
      style={{ width: side, height: side, ...style }}
      viewBox="0 0 34 34"
      aria-hidden="true"
    >
      <path d="M17 2C25 1 32 7 32 16 33 25 27 32 18 32 9 33 2 27 2 18 1 9 8 2 17 2Z" fill={hexColor(color)} />
      <path className={styles.gloss} d="M8 14Q9 8 15 7" />
    </svg>
  );
}
