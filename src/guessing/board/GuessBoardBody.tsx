import { type ReactNode, useRef } from 'react';
import type { PowerupCounts } from '../../records/PowerupCounts';
import { isTabletLayout, type Size } from '../../ui/units';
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

/** For the page that holds it, below a header. */
export const boardPage = styles.page;

interface GuessBoardBodyProps extends TileActions, BoostActions {
  readonly stage: BoardStage;
  /** Whose drawing it is, where that is of interest. */
  readonly title?: ReactNode;
  /** The drawing in the room that is left for it, in screen pixels. */
  readonly drawing: (size: Size) => ReactNode;
  readonly owned: PowerupCounts | undefined;
  readonly onShuffle: () => void;
  readonly onRecall: () => void;
  /** Absent where the drawing takes its time. */
  readonly onFastForward?: () => void;
  /** Absent where the way out is elsewhere. */
  readonly onClose?: () => void;
  /** Between the drawing and the answer, such as the time that is left. */
  readonly divider?: ReactNode;
  /** For an answer that belongs into a sentence. */
  readonly clues?: Clues;
  /** Given while a paid boost waits for its slot. */
  readonly onChooseSlot?: (slot: number) => void;
  /** Given while the boosts are pointed out; puts that away. */
  readonly onNudgeOff?: () => void;
  /** Over the drawing's lower edge, such as the hand that shows a newcomer what to do. */
  readonly coach?: ReactNode;
}

/** What stands before and after the answer; "" for nothing. */
export type Clues = readonly [before: string, after: string];

/** Everything below the header of a guessing screen: the drawing, the answer, the letters and the boosts. */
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
  const tablet = isTabletLayout();
  const boosts = <BoostBar {...{ stage, owned, tablet, onBoost }} />;
  const [header, footer] = (clues ?? ['', '']).map((text) => text && <p className={styles.clue}>{text}</p>);
  const sentence = clues && { header, footer, height: 'auto' };
  const isCovered = onChooseSlot !== undefined || onNudgeOff !== undefined;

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
      <div className={`${styles.rest} ${isCovered ? styles.covered : ''}`} />
    </div>
  );
}
