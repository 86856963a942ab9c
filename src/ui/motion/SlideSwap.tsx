import { type ReactNode, useEffect, useRef } from 'react';
import { Entrance } from './Entrance';
import type { Motion } from './motions';
import { placeAt, play } from './play';
import styles from './SlideSwap.module.css';

const appear: Motion = { frames: [{ opacity: 0.2 }, { opacity: 1 }], duration: 100 };
const enter: Motion = {
  frames: [
    { translate: 'var(--stage-width) 0', visibility: 'inherit' },
    { translate: '0 0', visibility: 'inherit' },
  ],
  duration: 200,
};
const leave: Motion = {
  frames: [
    { translate: '0 0', visibility: 'inherit' },
    { translate: 'calc(-1 * var(--stage-width)) 0', visibility: 'hidden' },
  ],
  duration: 200,
};

interface SlideSwapProps {
  readonly incoming: ReactNode;
  readonly outgoing: ReactNode;
  /** Starts the swap; until then the incoming view waits off screen. */
  readonly play: boolean;
}

/** Slides one view out to the left and another one in from the right. */
export function SlideSwap({ incoming, outgoing, play: playing }: SlideSwapProps) {
  const entering = useRef<HTMLDivElement>(null);
  const leaving = useRef<HTMLDivElement>(null);

  useEffect(() => {
    if (!playing) {
      placeAt(entering, enter, 'start');
      placeAt(leaving, leave, 'start');
      return;
    }
    void play(entering, enter);
    void play(leaving, leave);
  }, [playing]);

  return (
    <Entrance motion={appear} delay={0} className={styles.swap}>
      <div ref={entering} className={`${styles.side} ${styles.waiting}`} inert={!playing}>
        {incoming}
      </div>
      <div ref={leaving} className={styles.side} inert={playing}>
        {outgoing}
      </div>
    </Entrance>
  );
}
