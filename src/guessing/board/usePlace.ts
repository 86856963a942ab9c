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

/** The whole board after every move, for what depends on all of it. */
export function useBoard(stage: BoardStage): TileBoard {
  const subscribe = useCallback((onChange: () => void) => stage.watchBoard(onChange), [stage]);
  return useSyncExternalStore(subscribe, () => stage.board);
}
