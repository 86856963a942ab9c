import { type CSSProperties, useRef } from 'react';
import type { BoardStage } from '../guessing/board/BoardStage';
import { TileFace } from '../guessing/board/TileFace';
import { type Box, useFollowedBox } from '../ui/coach/useFollowedBox';
import styles from './MistakeHint.module.css';
import { TappingHand } from './TappingHand';

/** Points out the first letter of a wrong word and its place in the pool below. */
export function MistakeHint({ stage }: { readonly stage: BoardStage }) {
  const layer = useRef<HTMLDivElement>(null);
  const { word, slots } = stage.board;
  const slot = slots.findIndex((tile, index) => tile && tile.letter !== word[index]?.toUpperCase());
  const tile = slots[slot];
  const letter = useFollowedBox(layer, stage.placeElement(slot));
  const home = useFollowedBox(layer, stage.placeElement(slots.length + (tile?.homeIndex ?? 0)));
  return (
    <div ref={layer} className={styles.layer} aria-hidden>
      {home && <i className={styles.home} style={placeOf(home)} />}
      {letter && tile && (
        <div className={styles.letter} style={placeOf(letter)}>
          <TileFace letter={tile.letter} color="wrong" />
          <TappingHand />
        </div>
      )}
    </div>
  );
}

const placeOf = ({ x, y, width }: Box) =>
  ({ left: x, top: y, width, height: width, '--tile': `${width}px` }) as CSSProperties;
