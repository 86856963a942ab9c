import { type Ref, useImperativeHandle, useRef } from 'react';
import type { Choreography } from '../../ui/motion/Choreography';
import { type FramePlayer, FrameSequence } from '../../ui/pictures/FrameSequence';
import styles from './StarBurst.module.css';

export interface StarBurstHandle {
  play(scene: Choreography): Promise<void>;
}

/** Angle, position relative to the middle (x, y), size and delay of each star. */
const stars = [
  [0, -46, -23, 50, 80],
  [0, -50, 52, 35, 150],
  [-60, 60, -55, 45, 200],
  [-60, 10, -75, 75, 200],
  [-36, 100, 75, 50, 200],
  [26, 0, 90, 75, 200],
  [-69, -70, 10, 25, 200],
  [-30, -50, -50, 25, 200],
  [-45, 60, 107, 50, 200],
  [60, 100, -5, 45, 200],
] as const;

interface StarBurstProps {
  /** Milliseconds for which each star is visible. */
  readonly duration: number;
  readonly ref: Ref<StarBurstHandle>;
}

/** Ten stars that appear once around the middle of the parent element. */
export function StarBurst({ duration, ref }: StarBurstProps) {
  const films = useRef<(FramePlayer | null)[]>([]);
  const seats = useRef<(HTMLElement | null)[]>([]);
  useImperativeHandle(ref, () => ({
    play: async (scene) => {
      await Promise.all(
        stars.map(async ([, , , , delay], at) => {
          await scene.wait(delay);
          const seat = seats.current[at];
          if (seat) seat.style.opacity = '1';
          await scene.step(films.current[at]?.play());
          if (seat) seat.style.opacity = '0';
        }),
      );
    },
  }));
  return (
    <div className={styles.burst} aria-hidden="true">
      {stars.map(([angle, x, y, size], at) => (
        <span
          // biome-ignore lint/suspicious/noArrayIndexKey: they never change places
          key={at}
          ref={(seat) => {
            seats.current[at] = seat;
          }}
          style={{
            left: `calc(${x} * var(--u))`,
            top: `calc(${y} * var(--u))`,
            width: `calc(${size} * var(--u))`,
            rotate: `${angle}deg`,
          }}
        >
          <FrameSequence
            ref={(film) => {
              films.current[at] = film;
            }}
            name="groups/group_star_"
            duration={duration}
            className={styles.star}
          />
        </span>
      ))}
    </div>
  );
}
