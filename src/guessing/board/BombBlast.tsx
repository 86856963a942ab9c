import { useRef } from 'react';
import { prefersCalm } from '../../ui/motion/calm';
import { type Move, moves } from '../../ui/motion/moves';
import { play } from '../../ui/motion/play';
import { useOnChange } from '../../ui/motion/useOnChange';
import { picture } from '../../ui/pictures/picture';
import { type BoardStage, fuseTime } from './BoardStage';
import styles from './BombBlast.module.css';
import { useBoard } from './usePlace';

/** Out of its button in an arc, and there it swells. */
const jump: Move = {
  frames: [
    { translate: 'calc(75 * var(--u)) calc(85 * var(--u))', scale: '0.25', opacity: 1 },
    { translate: 'calc(50 * var(--u)) calc(-25 * var(--u))', scale: '0.4', opacity: 1, offset: 0.35 },
    { translate: '0 0', scale: '0.5', opacity: 1, offset: 0.6 },
    { translate: '0 0', scale: '1', opacity: 1, offset: 0.99 },
    { translate: '0 0', scale: '1', opacity: 0 },
  ],
  duration: fuseTime + 60,
};
const burst: Move = {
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
    const [bomb, flash, ...smoke] = layer.current?.children ?? [];
    if (now >= before || stage.instant) return;
    const fuse = prefersCalm() ? 0 : fuseTime;
    void play(bomb, jump);
    void play(flash, burst, { delay: fuse });
    void play(layer.current?.parentElement, moves.shake, { duration: 300, delay: fuse });
    for (const [index, puff] of smoke.entries()) void play(puff, drift, { delay: fuse + 250 + 60 * index });
  });
  return (
    <div ref={layer} className={styles.blast} aria-hidden>
      <img src={picture('boost_bomb_icn')} alt="" className={styles.bomb} />
      <img src={picture('bomb_burst')} alt="" className={styles.burst} />
      {puffs.map((puff) => (
        <img key={puff} src={picture('bomb_smoke')} alt="" style={{ left: `${14 + 21 * puff}%` }} />
      ))}
    </div>
  );
}
