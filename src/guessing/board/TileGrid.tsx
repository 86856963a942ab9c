import { type CSSProperties, type ReactNode, type RefObject, useRef } from 'react';
import type { BoardStage } from './BoardStage';
import { BombBlast } from './BombBlast';
import { RecallTilesButton, ShuffleTilesButton } from './boardButtons';
import { PoolTilePlace, type TileActions } from './PoolTilePlace';
import places from './places.module.css';
import { usePlace } from './usePlace';

interface TileGridProps extends Pick<TileActions, 'onTapPoolTile' | 'onDropTile'> {
  readonly stage: BoardStage;
  /** Absent where the letters only move by themselves. */
  readonly onShuffle?: () => void;
  readonly onRecall?: () => void;
  /** What jumps when a bomb bangs; the letters alone unless given. */
  readonly board?: RefObject<HTMLElement | null>;
}

const shuffleAfter = 6;

/** The pool in rows of six, each of which ends with shuffle or recall where the player has them. */
export function TileGrid({ stage, onShuffle, onRecall, board, ...actions }: TileGridProps) {
  const grid = useRef<HTMLElement>(null);
  const cells: ReactNode[] = [...stage.board.pool.keys()].map((poolIndex) => (
    <PoolTilePlace
      key={poolIndex}
      stage={stage}
      poolIndex={poolIndex}
      draggable={onShuffle !== undefined}
      {...actions}
    />
  ));
  if (onShuffle) cells.splice(shuffleAfter, 0, <ShuffleTilesButton key="shuffle" onTap={onShuffle} />);
  if (onRecall) cells.push(<RecallTile key="recall" stage={stage} onTap={onRecall} />);
  return (
    <section
      ref={grid}
      className={places.grid}
      style={{ '--columns': onShuffle ? 7 : 6 } as CSSProperties}
      aria-label="Letters"
    >
      {cells}
      <BombBlast stage={stage} board={board ?? grid} />
    </section>
  );
}

function RecallTile({ stage, onTap }: { readonly stage: BoardStage; readonly onTap: () => void }) {
  // A wrong word turns red as a whole.
  const isWanted = usePlace(stage, 0).look === 'wrong';
  return <RecallTilesButton onTap={onTap} isWanted={isWanted} />;
}
