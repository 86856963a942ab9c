import { type ReactNode, useLayoutEffect, useRef, useState } from 'react';
import type { Size } from '../../ui/units';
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

/** The size of an element in screen pixels, undefined until it is laid out. */
function useElementSize(element: React.RefObject<HTMLElement | null>): Size | undefined {
  const [size, setSize] = useState<Size>();
  useLayoutEffect(() => {
    const measured = element.current;
    if (!measured) return;
    const measure = () => {
      const { clientWidth: width, clientHeight: height } = measured;
      setSize((before) => (before?.width === width && before.height === height ? before : { width, height }));
    };
    measure();
    const observer = new ResizeObserver(measure);
    observer.observe(measured);
    return () => observer.disconnect();
  }, [element]);
  return size;
}
