import { useRef } from 'react';
import { CoachBubbleShape } from '../../ui/coach/CoachMark';
import { useFollowedBox } from '../../ui/coach/useFollowedBox';
import styles from './SpotlightMark.module.css';

interface SpotlightMarkProps {
  readonly target: Element | null;
  readonly title?: string;
  readonly message: string;
}

/** A bubble above what it explains. */
export function SpotlightMark({ target, title, message }: SpotlightMarkProps) {
  const layer = useRef<HTMLDivElement>(null);
  const place = useFollowedBox(layer, target);
  const width = layer.current?.clientWidth ?? 0;
  // The tail stands over the target, wherever the bubble finds room.
  const middle = place && width ? ((place.x + place.width / 2) / width) * 2 - 1 : 0;
  return (
    <div ref={layer} className={styles.layer}>
      {place && (
        <div className={styles.place} style={{ bottom: `calc(100% - ${place.y}px + 14 * var(--u))` }}>
          <CoachBubbleShape tail={{ x: middle, y: 1 }} className={styles.bubble}>
            {title && <b>{title}</b>}
            <p>{message}</p>
          </CoachBubbleShape>
        </div>
      )}
    </div>
  );
}
