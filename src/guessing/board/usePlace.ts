import { useCallback, useSyncExternalStore } from 'react';
import type { BoardStage, PlaceView } from './BoardStage';
import type { TileBoard } from './TileBoard';

/** What one place of the board shows; renders again when that changes, whatever the others do. */
export function usePlace(stage: BoardStage, position: number): PlaceView {
  const subscribe = useCallback(
    (onChange: () => void) => stage.watchPlace(position, onChange),
    [stage, position],
  );
  return useSyncExternalStore(subscribe, () => stage.viewOf(position));
}

/** What depends on the whole board; renders again only when the selected value changes. */
export function useBoard<Selected>(stage: BoardStage, select: (board: TileBoard) => Selected): Selected {
  const subscribe = useCallback((onChange: () => void) => stage.watchBoard(onChange), [stage]);
  return useSyncExternalStore(subscribe, () => select(stage.board));
}
