import type { BoardStage } from './BoardStage';
import { LetterTileView } from './LetterTileView';
import places from './places.module.css';
import { TornLetter } from './TornLetter';
import { returnTile } from './tileMotion';
import { usePlace } from './usePlace';

export interface TileActions {
  readonly onTapPoolTile: (poolIndex: number) => void;
  readonly onTapSlot: (slot: number) => void;
  /** Takes board positions: the answer slots first, then the pool places. */
  readonly onDropTile: (from: number, to: number) => void;
}

interface PoolTilePlaceProps extends Pick<TileActions, 'onTapPoolTile' | 'onDropTile'> {
  readonly stage: BoardStage;
  readonly poolIndex: number;
  readonly draggable?: boolean;
}

export function PoolTilePlace({
  stage,
  poolIndex,
  draggable = true,
  onTapPoolTile,
  onDropTile,
}: PoolTilePlaceProps) {
  const position = stage.board.slots.length + poolIndex;
  const view = usePlace(stage, position);
  return (
    <div ref={(element) => stage.setPlaceElement(position, element)} className={places.place}>
      {view.look === 'torn' && <TornLetter />}
      {view.tile && (
        <LetterTileView
          key={view.arrival}
          view={view}
          color="paper"
          label={`Letter ${view.tile.letter}`}
          arrive={returnTile}
          stage={stage}
          position={position}
          draggable={draggable}
          onTap={() => onTapPoolTile(poolIndex)}
          onDrop={onDropTile}
        />
      )}
    </div>
  );
}
