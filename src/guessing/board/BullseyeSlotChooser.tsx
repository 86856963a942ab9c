import { type CSSProperties, Fragment, type ReactNode } from 'react';
import { useCover } from '../../ui/overlays/useCover';
import type { BoardStage } from './BoardStage';
import styles from './BullseyeSlotChooser.module.css';
import places from './places.module.css';
import { TileFace } from './TileFace';
import { useBoard } from './usePlace';

interface BullseyeSlotChooserProps {
  readonly stage: BoardStage;
  /** Called without a slot after a tap beside them. */
  readonly onChoose: (slot?: number) => void;
  /** Must be the height of the answer row, so that the targets are above its slots. */
  readonly height?: string;
  readonly header?: ReactNode;
  readonly footer?: ReactNode;
}

/** Covers the board while the player chooses the letter to reveal. */
export function BullseyeSlotChooser({ stage, onChoose, height, header, footer }: BullseyeSlotChooserProps) {
  const slots = useBoard(stage, (board) => board.slots);
  return (
    <section ref={useCover()} className={styles.veil} aria-label="Choose a tile to reveal">
      <button type="button" className={styles.beside} aria-label="Cancel" onClick={() => onChoose()} />
      <div
        className={`${places.row} ${styles.row}`}
        style={{ '--slots': slots.length, height } as CSSProperties}
      >
        {header}
        <div className={places.slots}>
          {slots.map((tile, slot) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: a slot is its place
            <Fragment key={slot}>
              {tile?.state === 'revealed' ? (
                <TileFace letter={tile.letter} />
              ) : (
                <button
                  type="button"
                  className={places.reach}
                  aria-label={`Reveal place ${slot + 1}`}
                  onClick={() => onChoose(slot)}
                >
                  <span className={styles.target} />
                </button>
              )}
            </Fragment>
          ))}
        </div>
        {footer}
      </div>
      <p className={styles.text}>Choose a tile to reveal</p>
    </section>
  );
}
