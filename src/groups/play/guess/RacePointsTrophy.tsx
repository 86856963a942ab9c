import { type Ref, useImperativeHandle, useRef } from 'react';
import { flyIn } from '../../../ui/motion/flyIn';
import type { Motion } from '../../../ui/motion/motions';
import { play, type Target } from '../../../ui/motion/play';
import { Reveal, type RevealHandle } from '../../../ui/motion/Reveal';
import { picture } from '../../../ui/pictures/picture';
import { playSound } from '../../../ui/playSound';
import styles from './RacePointsTrophy.module.css';

export interface RacePointsTrophyHandle {
  show(): Promise<void>;
  /** Moves points into the trophy one by one and adds them to the number. */
  flyPoints(count: number, source: Target): Promise<void>;
}

interface RacePointsTrophyProps {
  readonly before: number;
  readonly ref: Ref<RacePointsTrophyHandle>;
}

const slide: Motion = {
  frames: [
    { opacity: 0, translate: '-50px 0' },
    { opacity: 1, translate: '0 0' },
  ],
  duration: 500,
};
const pulse: Motion = {
  frames: [{ scale: '1' }, { scale: '0.9', offset: 0.5 }, { scale: '1' }],
  duration: 200,
};

/** A trophy with the player's points in the group's race. */
export function RacePointsTrophy({ before, ref }: RacePointsTrophyProps) {
  const seat = useRef<RevealHandle>(null);
  const pill = useRef<HTMLSpanElement>(null);
  const cup = useRef<HTMLImageElement>(null);
  const text = useRef<HTMLSpanElement>(null);
  const shown = useRef(before);
  useImperativeHandle(
    ref,
    () => ({
      show: async () => seat.current?.show(),
      flyPoints: (amount, from) =>
        flyIn({
          from,
          to: cup,
          amount,
          icon: picture('groups/group_points_icn'),
          size: 30,
          onArrive: (count) => {
            shown.current += count;
            if (text.current) text.current.textContent = String(shown.current);
            playSound('audio/coin_hit.mp3', -1);
            void play(pill, pulse);
          },
        }),
    }),
    [],
  );
  return (
    <Reveal ref={seat} motion={slide}>
      <span ref={pill} className={styles.pill}>
        <img ref={cup} className={styles.cup} src={picture('groups/group_trophy_icn')} alt="" />
        <span ref={text}>{before}</span>
        <img className={styles.point} src={picture('groups/group_points_icn')} alt="Points" />
      </span>
    </Reveal>
  );
}
