import { type ReactNode, useRef } from 'react';
import type { Size } from '../../ui/units';
import { useElementSize } from '../../ui/useElementSize';
import styles from './DrawingPaper.module.css';

interface DrawingPaperProps {
  /** Renders the drawing in the available size, in screen pixels. */
  readonly drawing: (size: Size) => ReactNode;
  /** Shown on top of the paper. */
  readonly children?: ReactNode;
}

/** The white paper above the letters. Fills the width, or the remaining height if that is less. */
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
