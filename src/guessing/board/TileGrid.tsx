import { type CSSProperties, type ReactNode, type RefObject, useRef } from 'react';
import type { BoardStage } from './BoardStage';
import { BombBlast } from './BombBlast';
import { RecallTilesButton, ShuffleTilesButton } from './boardButtons';
import { PoolTilePlace, type TileActions } from './PoolTilePlace';
import places from './places.module.css';
import { usePlace } from './usePlace';

interface TileGridProps extends Pick<TileActions, 'onTapPoolTile' | 'onDropTile'> {
  readonly stage: BoardStage;
  /** Undefined if the player can't move the letters. */
  readonly onShuffle?: () => void;
  readonly onRecall?: () => void;
  /** The element that shakes when a bomb explodes; by default the letters. */
  readonly board?: RefObject<HTMLElement | null>;
}

const shuffleAfter = 6;

/** The pool in two rows of six letters. The rows end with the shuffle and recall buttons, if the player has them. */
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
  // In a wrong word all slots are red, so checking the first one is enough.
  const isWanted = usePlace(stage, 0).look === 'wrong';
  return <RecallTilesButton onTap={onTap} isWanted={isWanted} />;
}
