import { type ReactNode, useRef } from 'react';
import type { Size } from '../../ui/units';
import { useElementSize } from '../../ui/useElementSize';
import styles from './DrawingPaper.module.css';

interface DrawingPaperProps {
  /** The drawing in the room that is left for it, in screen pixels. */
  readonly drawing: (size: Size) => ReactNode;
  /** Lies on the paper. */
  readonly children?: ReactNode;
}

/** The white sheet above the letters: as wide as the screen, or as high as the rest of a column leaves it. */
export function DrawingPaper({ drawing, children }: DrawingPaperProps) {
  const paper = useRef<HTMLDivElement>(null);
  const size = useElementSize(paper);
  return (
    <div ref={paper} className={styles.paper}>
      {size && drawing(size)}
      {children}
    </div>
  );
}
