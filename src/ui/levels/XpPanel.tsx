import { type Ref, useImperativeHandle, useRef, useState } from 'react';
import { LevelProgressionService } from '../../registry/contracts/LevelProgressionService';
import { service } from '../../registry/services';
import { delayMilliseconds } from '../../state/waits';
import { flyIn } from '../motion/flyIn';
import { type Motion, motions, reversed } from '../motion/motions';
import { play, type Target } from '../motion/play';
import { picture } from '../pictures/picture';
import { playSound } from '../playSound';
import { LevelProgressBadge } from './LevelPill';
import styles from './levels.module.css';

export interface XpPanelHandle {
  show(): Promise<void>;
  hide(): Promise<void>;
  /** Lets experience fly into the bar from `source`; resolves when the bar shows the new total. */
  award(source: Target, gained: number): Promise<void>;
}

interface XpPanelProps {
  /** Level and experience before the gain. */
  readonly level: number;
  readonly xp: number;
  /** Design pixels. */
  readonly height?: number;
  readonly ref?: Ref<XpPanelHandle>;
}

const fade: Motion = { ...motions.fade, duration: 500 };
const arrive: Motion = {
  frames: [{ translate: 'calc(50 * var(--u)) 0' }, { translate: '0 0' }],
  duration: 500,
  easing: 'ease-out',
};
const bounce: Motion = {
  frames: [{ scale: '1' }, { scale: '0.9', offset: 0.5 }, { scale: '1' }],
  duration: 200,
};

/** The level bar of the result screens, which slides in and collects flying experience. */
export function XpPanel({ level, xp, height = 60, ref }: XpPanelProps) {
  const levels = service(LevelProgressionService);
  const panel = useRef<HTMLDivElement>(null);
  const bar = useRef<HTMLDivElement>(null);
  const drop = useRef<HTMLImageElement>(null);
  const [shown, setShown] = useState(() => ({ level, fraction: levels.levelFraction(level, xp) }));

  useImperativeHandle(ref, () => {
    let collected = xp;
    return {
      show: async () => {
        await Promise.all([play(panel, fade), play(bar, arrive, { delay: 300 })]);
      },
      hide: () => play(panel, reversed(fade)),
      async award(from, amount) {
        await flyIn({
          from,
          to: drop,
          amount,
          icon: picture('xp_icn'),
          size: 30,
          path: 'points',
          onArrive: (count) => {
            collected += count;
            setShown({ level, fraction: levels.levelFraction(level, collected) });
            playSound('audio/coin_hit.mp3', -1);
            void play(bar, bounce);
          },
        });
        await delayMilliseconds(200);
        if (levels.currentProgress) setShown(levels.currentProgress);
      },
    };
  }, [level, xp, levels]);

  return (
    <div ref={panel} className={styles.panel} style={{ height: `calc(${height} * var(--hu))` }}>
      <div ref={bar} className={styles.bar}>
        <LevelProgressBadge {...shown} drop={drop} background="rgb(158 158 158 / 0.4)" />
      </div>
    </div>
  );
}
