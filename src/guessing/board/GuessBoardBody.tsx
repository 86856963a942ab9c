import { type ReactNode, useRef } from 'react';
import type { PowerupCounts } from '../../records/PowerupCounts';
import type { Size } from '../../ui/units';
import { useTabletLayout } from '../../ui/useTabletLayout';
import { AnswerRow } from './AnswerRow';
import type { BoardStage } from './BoardStage';
import { type BoostActions, BoostBar } from './BoostBar';
import { BoostNudgePanel } from './BoostNudgePanel';
import { BullseyeSlotChooser } from './BullseyeSlotChooser';
import { BoardCloseButton, FastForwardButton } from './boardButtons';
import { DrawingPaper } from './DrawingPaper';
import styles from './GuessBoardBody.module.css';
import type { TileActions } from './PoolTilePlace';
import { TileGrid } from './TileGrid';

/** Class for the page around `GuessBoardBody`, which stands below a header. */
export const boardPage = styles.page;

interface GuessBoardBodyProps extends TileActions, BoostActions {
  readonly stage: BoardStage;
  /** Names the artist, where players may want to know. */
  readonly title?: ReactNode;
  /** Renders the drawing in the available size, in screen pixels. */
  readonly drawing: (size: Size) => ReactNode;
  readonly owned: PowerupCounts | undefined;
  readonly onShuffle: () => void;
  readonly onRecall: () => void;
  /** Undefined if the drawing can't be fast-forwarded. */
  readonly onFastForward?: () => void;
  /** Undefined if the page has its own close button. */
  readonly onClose?: () => void;
  /** Shown between the drawing and the answer, such as the remaining time. */
  readonly divider?: ReactNode;
  /** Set if the answer is part of a sentence. */
  readonly clues?: Clues;
  /** Set while the player chooses the slot for a boost. Called without one if the player changes their mind. */
  readonly onChooseSlot?: (slot?: number) => void;
  /** Set while the boosts are pointed out. Closes that hint. */
  readonly onNudgeOff?: () => void;
  /** Shown over the drawing's lower edge, such as the hand that helps new players. */
  readonly coach?: ReactNode;
}

/** The text before and after the answer. Empty strings show nothing. */
export type Clues = readonly [before: string, after: string];

/** A guessing screen below its header: the drawing, the answer, the letters and the boosts. */
export function GuessBoardBody({
  stage,
  title,
  drawing,
  owned,
  onShuffle,
  onRecall,
  onFastForward,
  onClose,
  onChooseSlot,
  onNudgeOff,
  divider,
  clues,
  coach,
  onBoost,
  ...tiles
}: GuessBoardBodyProps) {
  const body = useRef<HTMLDivElement>(null);
  const tablet = useTabletLayout();
  const boosts = <BoostBar {...{ stage, owned, tablet, onBoost }} />;
  const [header, footer] = (clues ?? ['', '']).map((text) => text && <p className={styles.clue}>{text}</p>);
  const sentence = clues && { header, footer, height: 'auto' };

  return (
    <div ref={body} className={styles.body}>
      {title && <div className={styles.title}>{title}</div>}
      <DrawingPaper drawing={drawing}>
        {onFastForward && (
          <div className={styles.forward}>
            <FastForwardButton onTap={onFastForward} />
          </div>
        )}
        {onClose && (
          <div className={styles.close}>
            <BoardCloseButton onTap={onClose} />
          </div>
        )}
        {coach && <div className={styles.coach}>{coach}</div>}
      </DrawingPaper>
      {divider}
      <div className={`${styles.controls} ${tablet ? styles.tablet : ''}`}>
        <AnswerRow stage={stage} {...tiles} {...sentence} />
        <div className={styles.letters}>
          <TileGrid stage={stage} onShuffle={onShuffle} onRecall={onRecall} board={body} {...tiles} />
          {tablet && <div className={styles.beside}>{boosts}</div>}
        </div>
        {!tablet && boosts}
        {onNudgeOff && (
          <div className={styles.nudge}>
            <div className={styles.letters}>
              <BoostNudgePanel onTap={onNudgeOff} />
              {tablet && <div className={styles.beside}>{boosts}</div>}
            </div>
            {!tablet && boosts}
          </div>
        )}
        {onChooseSlot && <BullseyeSlotChooser stage={stage} onChoose={onChooseSlot} {...sentence} />}
      </div>
    </div>
  );
}
