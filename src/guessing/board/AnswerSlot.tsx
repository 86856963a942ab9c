import { useEffect, useRef } from 'react';
import { picture } from '../../ui/pictures/picture';
import type { BoardStage } from './BoardStage';
import { LetterTileView } from './LetterTileView';
import type { TileActions } from './PoolTilePlace';
import places from './places.module.css';
import { TileFace } from './TileFace';
import { TornLetter } from './TornLetter';
import { flyTile, shakeSlot } from './tileMotion';
import { usePlace } from './usePlace';

interface AnswerSlotProps extends Pick<TileActions, 'onTapSlot' | 'onDropTile'> {
  readonly stage: BoardStage;
  readonly slot: number;
  readonly draggable: boolean;
}

export function AnswerSlot({ stage, slot, draggable, onTapSlot, onDropTile }: AnswerSlotProps) {
  const view = usePlace(stage, slot);
  const { tile, look, shakes } = view;
  const moving = useRef<HTMLDivElement>(null);
  useEffect(() => {
    if (shakes > 0 && moving.current) shakeSlot(moving.current);
  }, [shakes]);

  return (
    <div ref={(element) => stage.setPlaceElement(slot, element)} className={places.place}>
      <div
        ref={moving}
        className={places.hole}
        style={{ backgroundImage: `url("${picture('empty_tile')}")` }}
      >
        {look === 'torn' && <TornLetter />}
        {tile && look === 'correct' && <TileFace letter={tile.letter} color="correct" />}
        {tile && look !== 'correct' && (
          <LetterTileView
            key={view.arrival}
            view={view}
            color={look === 'wrong' ? 'wrong' : 'placed'}
            label={`${tile.letter} in place ${slot + 1}`}
            arrive={flyTile}
            stage={stage}
            position={slot}
            draggable={draggable && tile.state !== 'revealed'}
            onTap={() => onTapSlot(slot)}
            onDrop={onDropTile}
          />
        )}
      </div>
    </div>
  );
}
