import { useEffect, useEffectEvent, useRef } from 'react';
import type { SpotlightItem } from '../records/SpotlightEntry';
import styles from './PageBars.module.css';

interface PageBarsProps {
  readonly items: readonly SpotlightItem[];
  readonly index: number;
  /** Milliseconds that each drawing is shown. */
  readonly duration: number;
  readonly isHeld: boolean;
  readonly onEnd: () => void;
}

/** One bar for each drawing. When the current bar is full, `onEnd` is called. */
export function PageBars({ items, index, duration, isHeld, onEnd }: PageBarsProps) {
  return (
    <div className={styles.bars} role="img" aria-label={`Drawing ${index + 1} of ${items.length}`}>
      {items.map(({ id }, place) => (
        <span key={id} className={styles.bar}>
          {place > index && <i />}
          {place === index && <RunningCover duration={duration} isHeld={isHeld} onEnd={onEnd} />}
        </span>
      ))}
    </div>
  );
}

function RunningCover({ duration, isHeld, onEnd }: Pick<PageBarsProps, 'duration' | 'isHeld' | 'onEnd'>) {
  const cover = useRef<HTMLElement>(null);
  const running = useRef<Animation>(undefined);
  const end = useEffectEvent(onEnd);
  useEffect(() => {
    const frames = [{ transform: 'scaleX(1)' }, { transform: 'scaleX(0)' }];
    const animation = cover.current!.animate(frames, { duration, fill: 'forwards' });
    animation.onfinish = () => end();
    running.current = animation;
    return () => animation.cancel();
  }, [duration]);
  useEffect(() => {
    const animation = running.current!;
    if (isHeld) animation.pause();
    // `play` would restart an animation that has finished.
    else if (animation.playState === 'paused') animation.play();
  }, [isHeld]);
  return <i ref={cover} />;
}
