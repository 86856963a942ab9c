import { type ReactNode, useLayoutEffect, useRef, useState } from 'react';
import { elementOf, type Target } from '../motion/play';
import styles from './CoachSpot.module.css';

interface Box {
  readonly x: number;
  readonly y: number;
  readonly width: number;
  readonly height: number;
}

interface CoachSpotProps {
  /** Stays lit and takes touches; nothing else does. */
  readonly target: Target;
  /** Of the lit part's corners, in screen pixels. */
  readonly radius?: number;
  /** In the place of the lit part: bubbles and pointing hands, which let touches through. */
  readonly children?: ReactNode;
}

/** Darkens the page around one element. Lies over the page, in an element that fills it. */
export function CoachSpot({ target, radius = 0, children }: CoachSpotProps) {
  const layer = useRef<HTMLDivElement>(null);
  const [boxes, setBoxes] = useState<{ readonly page: Box; readonly lit?: Box }>();

  useLayoutEffect(() => {
    const page = layer.current;
    if (!page) return;
    const lit = elementOf(target);
    const measure = () => {
      const from = page.getBoundingClientRect();
      const to = lit?.getBoundingClientRect();
      // A page that slides in is measured in its own place.
      setBoxes({
        page: { x: 0, y: 0, width: page.clientWidth, height: page.clientHeight },
        ...(to && { lit: { x: to.x - from.x, y: to.y - from.y, width: to.width, height: to.height } }),
      });
    };
    measure();
    const watch = new ResizeObserver(measure);
    watch.observe(page);
    if (lit) watch.observe(lit);
    return () => watch.disconnect();
  }, [target]);

  const { page, lit } = boxes ?? {};
  const hole = page && lit && `path(evenodd, "${outline(page, 0)}${outline(lit, radius)}")`;
  return (
    <div ref={layer} className={styles.layer}>
      <div className={styles.dim} style={{ clipPath: hole }} />
      {lit && (
        <div
          className={styles.lit}
          style={{ left: lit.x, top: lit.y, width: lit.width, height: lit.height, borderRadius: radius }}
        >
          {children}
        </div>
      )}
    </div>
  );
}

function outline({ x, y, width, height }: Box, r: number): string {
  const corner = (dx: number, dy: number) => (r ? `a${r} ${r} 0 0 1 ${dx} ${dy}` : '');
  return `M${x + r} ${y}h${width - 2 * r}${corner(r, r)}v${height - 2 * r}${corner(-r, r)}h${2 * r - width}${corner(-r, -r)}v${2 * r - height}${corner(r, -r)}Z`;
}
