import { useRef } from 'react';
import { type Move, moves } from '../../ui/motion/moves';
import { play } from '../../ui/motion/play';
import { useOnChange } from '../../ui/motion/useOnChange';
import { picture } from '../../ui/pictures/picture';
import type { BoardStage } from './BoardStage';
import styles from './BombBlast.module.css';
import { useBoard } from './usePlace';

const burst: Move = {
  frames: [
    { scale: '0.2', opacity: 1 },
    { scale: '1.1', opacity: 1, offset: 0.3 },
    { scale: '1', opacity: 1, offset: 0.65 },
    { scale: '1.15', opacity: 0 },
  ],
  duration: 400,
  easing: 'ease-out',
};
const drift: Move = {
  frames: [
    { translate: '0 0', scale: '0.5', opacity: 0 },
    { translate: '0 -10px', scale: '1', opacity: 1, offset: 0.3 },
    { translate: '0 -50px', scale: '1.3', opacity: 0 },
  ],
  duration: 800,
};
const puffs = [0, 1, 2, 3];

/** Bangs when letters are blown off the board. Lies over the letters, in nobody's way. */
export function BombBlast({ stage }: { readonly stage: BoardStage }) {
  const layer = useRef<HTMLDivElement>(null);
  const letters = useBoard(stage, ({ slots, pool }) => [...slots, ...pool].filter(Boolean).length);
  useOnChange(letters, (now, before) => {
    const [flash, ...smoke] = layer.current?.children ?? [];
    if (now >= before || stage.instant) return;
    void play(flash, burst);
    void play(layer.current?.parentElement, moves.shake, { duration: 300 });
    for (const [index, puff] of smoke.entries()) void play(puff, drift, { delay: 250 + 60 * index });
  });
  return (
    <div ref={layer} className={styles.blast} aria-hidden>
      <img src={picture('bomb_burst')} alt="" />
      {puffs.map((puff) => (
        <img key={puff} src={picture('bomb_smoke')} alt="" style={{ left: `${14 + 21 * puff}%` }} />
      ))}
    </div>
  );
}
