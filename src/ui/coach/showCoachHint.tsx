import { type CSSProperties, type ReactNode, useEffect, useRef } from 'react';
import { delayed } from '../../state/waits';
import { hideCoachOverlay, showCoachOverlay } from '../coachOverlay';
import type { Target } from '../motion/play';
import { EntranceAnimation } from './CoachBubble';
import styles from './showCoachHint.module.css';
import { useFollowedBox } from './useFollowedBox';

/** Milliseconds. */
const readingTime = 4000;

/** Says something about an element, from above it, and goes by itself. Nothing is in its way meanwhile. */
export function showCoachHint(text: ReactNode, about: Target): void {
  showCoachOverlay(<CoachHint about={about}>{text}</CoachHint>, about);
}

function CoachHint({ about, children }: { readonly about: Target; readonly children: ReactNode }) {
  const layer = useRef<HTMLDivElement>(null);
  const box = useFollowedBox(layer, about);
  useEffect(() => delayed(readingTime, hideCoachOverlay), []);
  const middle = box ? box.x + box.width / 2 : 0;
  const side = middle / (layer.current?.clientWidth ?? 1);
  const place = { '--x': `${middle}px`, '--y': `${box?.y ?? 0}px` } as CSSProperties;
  return (
    <div ref={layer} className={styles.layer} style={place}>
      {box && (
        <EntranceAnimation className={styles.hint} origin="var(--x) 100%">
          <div className={styles.row} data-side={side < 1 / 3 ? 'left' : side > 2 / 3 ? 'right' : undefined}>
            <p className={styles.bubble} role="status">
              {children}
            </p>
          </div>
          <i className={styles.tip} />
        </EntranceAnimation>
      )}
    </div>
  );
}
