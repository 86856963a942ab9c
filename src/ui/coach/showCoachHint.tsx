import { type CSSProperties, type ReactNode, useEffect, useRef } from 'react';
import { delayed } from '../../state/waits';
import { hideCoachOverlay, showCoachOverlay } from '../coachOverlay';
import type { Target } from '../motion/play';
import { EntranceAnimation } from './CoachBubble';
import styles from './showCoachHint.module.css';
import { useFollowedBox } from './useFollowedBox';

/** Milliseconds until the hint disappears. */
const readingTime = 4000;

/**
 * Shows a hint above an element for a few seconds. Taps pass through it. The text stays to the left of `leftOf`, so
 * that it doesn't cover that element.
 */
export function showCoachHint(text: ReactNode, about: Target, leftOf?: Target): void {
  const hint = (
    <CoachHint about={about} leftOf={leftOf}>
      {text}
    </CoachHint>
  );
  showCoachOverlay(hint, about);
}

interface CoachHintProps {
  readonly about: Target;
  readonly leftOf: Target;
  readonly children: ReactNode;
}

function CoachHint({ about, leftOf, children }: CoachHintProps) {
  const layer = useRef<HTMLDivElement>(null);
  const box = useFollowedBox(layer, about);
  const neighbour = useFollowedBox(layer, leftOf);
  // An element on another tab lies left of the screen and isn't covered.
  const covered = neighbour && neighbour.x > 0 ? neighbour : undefined;
  useEffect(() => delayed(readingTime, hideCoachOverlay), []);
  const middle = box ? box.x + box.width / 2 : 0;
  const width = layer.current?.clientWidth ?? 1;
  const side = middle / width;
  // False once the player has turned to another tab.
  const isOnScreen = box && box.x < width && box.x + box.width > 0;
  const place = {
    '--x': `${middle}px`,
    '--y': `${box?.y ?? 0}px`,
    ...(covered && { '--end': `${covered.x}px` }),
  } as CSSProperties;
  return (
    <div ref={layer} className={styles.layer} style={place} data-aside={covered && true}>
      {isOnScreen && (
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
