import type { CSSProperties, Ref } from 'react';
import styles from './TileFace.module.css';

/** Pool tiles are paper. In the answer row they are blue, then red or green. */
export type TileColor = 'paper' | 'placed' | 'wrong' | 'correct';

interface TileFaceProps {
  readonly letter: string;
  readonly color?: TileColor;
  readonly className?: string;
  readonly style?: CSSProperties;
  readonly ref?: Ref<HTMLSpanElement>;
}

/** A letter on its tile. The CSS variable `--tile` sets the size. */
export function TileFace({ letter, color = 'paper', className = '', style, ref }: TileFaceProps) {
  return (
    <span ref={ref} className={`${styles.face} ${styles[color]} ${className}`} style={style}>
      {letter}
    </span>
  );
}
