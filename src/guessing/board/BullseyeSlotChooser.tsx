import { type CSSProperties, Fragment } from 'react';
import { useCover } from '../../ui/overlays/useCover';
import type { BoardStage } from './BoardStage';
import styles from './BullseyeSlotChooser.module.css';
import places from './places.module.css';
import { TileFace } from './TileFace';
import { useBoard } from './usePlace';

interface BullseyeSlotChooserProps {
  readonly stage: BoardStage;
  readonly onChoose: (slot: number) => void;
  /** Where the row of targets stands, when something is above the answer row's slots. */
  readonly top?: string;
}

/** Lies over the board while the player points out the letter to reveal. */
export function BullseyeSlotChooser({ stage, onChoose, top }: BullseyeSlotChooserProps) {
  const slots = useBoard(stage, (board) => board.slots);
  return (
    <section ref={useCover()} className={styles.veil} aria-label="Choose a tile to reveal">
      <div
        className={`${places.row} ${styles.row}`}
        style={{ '--slots': slots.length, top } as CSSProperties}
      >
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
      </div>
      <p className={styles.text}>Choose a tile to reveal</p>
    </section>
  );
}
