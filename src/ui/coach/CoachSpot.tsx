import { type ReactNode, useEffect, useRef } from 'react';
import { elementOf, type Target } from '../motion/play';
import { disableSiblings } from '../overlays/disableSiblings';
import styles from './CoachSpot.module.css';
import { type Box, useFollowedBox } from './useFollowedBox';

interface CoachSpotProps {
  /** The only element that stays lit and can be used. */
  readonly target: Target;
  /** Corner radius of the lit part, in screen pixels. */
  readonly radius?: number;
  /** Placed over the lit part: bubbles and pointing hands, which let touches through. */
  readonly children?: ReactNode;
}

/** Darkens the page around one element. Put it into an element that fills the page. */
export function CoachSpot({ target, radius = 0, children }: CoachSpotProps) {
  const layer = useRef<HTMLDivElement>(null);
  const lit = useFollowedBox(layer, target);
  useEffect(() => disableSiblings(layer.current!, elementOf(target)), [target]);
  // The outer edge is larger than any screen.
  const hole = lit && `path(evenodd, "M-9999 -9999H9999V9999H-9999Z${outline(lit, radius)}")`;
  return (
    <div ref={layer} className={styles.layer} tabIndex={-1}>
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
