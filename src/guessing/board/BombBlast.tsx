import { type RefObject, useRef } from 'react';
import { nextFrame } from '../../state/waits';
import type { Motion } from '../../ui/motion/motions';
import { play } from '../../ui/motion/play';
import { prefersReducedMotion } from '../../ui/motion/prefersReducedMotion';
import { useOnChange } from '../../ui/motion/useOnChange';
import { picture } from '../../ui/pictures/picture';
import { type BoardStage, fuseTime } from './BoardStage';
import styles from './BombBlast.module.css';
import { useBoard } from './usePlace';

/** The bomb jumps out of its button in an arc and swells. */
const jump: Motion = {
  frames: [
    { translate: 'calc(75 * var(--u)) calc(85 * var(--u))', scale: '0.25', opacity: 1 },
    { translate: 'calc(50 * var(--u)) calc(-25 * var(--u))', scale: '0.4', opacity: 1, offset: 0.35 },
    { translate: '0 0', scale: '0.5', opacity: 1, offset: 0.6 },
    { translate: '0 0', scale: '1', opacity: 1, offset: 0.99 },
    { translate: '0 0', scale: '1', opacity: 0 },
  ],
  duration: fuseTime + 60,
};
const burst: Motion = {
  frames: [
    { scale: '0.2', opacity: 0 },
    { scale: '0.2', opacity: 1, offset: 0.01 },
    { scale: '1.1', opacity: 1, offset: 0.3 },
    { scale: '1', opacity: 1, offset: 0.65 },
    { scale: '1.15', opacity: 0 },
  ],
  duration: 400,
  easing: 'ease-out',
};
const jolt: Motion = {
  frames: [
    { translate: 'none', rotate: 'none' },
    { translate: '3px -6px', rotate: '-0.8deg', offset: 0.2 },
    { translate: '-3px 4px', rotate: '0.5deg', offset: 0.5 },
    { translate: '1px -2px', rotate: '-0.2deg', offset: 0.75 },
    { translate: 'none', rotate: 'none' },
  ],
  duration: 300,
};

interface BombBlastProps {
  readonly stage: BoardStage;
  /** The element that shakes when the bomb explodes. */
  readonly board: RefObject<HTMLElement | null>;
}

/** Shows an explosion when a bomb removes letters. Lies over the letters without blocking taps. */
export function BombBlast({ stage, board }: BombBlastProps) {
  const bomb = useRef<HTMLSpanElement>(null);
  const flash = useRef<HTMLImageElement>(null);
  const blasts = useBoard(stage, () => stage.blasts);
  useOnChange(blasts, () => {
    // Waits a frame, so that the tap itself responds at once.
    void nextFrame().then(() => {
      const delay = prefersReducedMotion() ? 0 : fuseTime;
      void play(bomb, jump);
      void play(flash, burst, { delay });
      void play(board, jolt, { delay });
    });
  });
  return (
    <div className={styles.blast} aria-hidden>
      <span ref={bomb} className={styles.bomb}>
        <img src={picture('boost_bomb_icn')} alt="" />
      </span>
      <img ref={flash} src={picture('bomb_burst')} alt="" className={styles.burst} />
    </div>
  );
}
