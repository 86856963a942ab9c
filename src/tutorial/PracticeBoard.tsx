import type { ReactNode } from 'react';
import type { DrawingBoard } from '../drawing/DrawingBoard';
import { DrawingBoardView } from '../drawing/DrawingBoardView';
import { AnswerRow } from '../guessing/board/AnswerRow';
import type { BoardStage } from '../guessing/board/BoardStage';
import { DrawingPaper } from '../guessing/board/DrawingPaper';
import type { TileActions } from '../guessing/board/PoolTilePlace';
import { TileGrid } from '../guessing/board/TileGrid';
import styles from './PracticeBoard.module.css';

interface PracticeBoardProps extends Partial<TileActions> {
  /** Says whose drawing it is. */
  readonly title: ReactNode;
  readonly replay: DrawingBoard;
  readonly stage: BoardStage;
  /** Shown on top of the paper. */
  readonly onPaper?: ReactNode;
  /** Shown below the letters. */
  readonly children?: ReactNode;
}

const nothing = () => {};

/** A drawing with its answer and letters. Without actions the player can't move the letters. */
export function PracticeBoard({
  title,
  replay,
  stage,
  onPaper,
  children,
  onTapSlot,
  onTapPoolTile,
  onDropTile,
}: PracticeBoardProps) {
  const tiles = {
    stage,
    onTapSlot: onTapSlot ?? nothing,
    onTapPoolTile: onTapPoolTile ?? nothing,
    onDropTile: onDropTile ?? nothing,
  };
  return (
    <>
      <div className={styles.title}>{title}</div>
      <DrawingPaper drawing={(size) => <DrawingBoardView board={replay} {...size} />}>{onPaper}</DrawingPaper>
      <div className={styles.controls} data-still={!onTapPoolTile || undefined}>
        <AnswerRow {...tiles} draggable={onDropTile !== undefined} />
        <div className={styles.letters}>
          <TileGrid {...tiles} />
        </div>
        {children}
      </div>
    </>
  );
}
