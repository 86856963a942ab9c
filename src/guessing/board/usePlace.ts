import { useCallback, useSyncExternalStore } from 'react';
import type { BoardStage, PlaceView } from './BoardStage';
import type { TileBoard } from './TileBoard';

/** Returns what one place of the board shows. Renders again only when this place changes. */
export function usePlace(stage: BoardStage, position: number): PlaceView {
  const subscribe = useCallback(
    (onChange: () => void) => stage.watchPlace(position, onChange),
    [stage, position],
  );
  return useSyncExternalStore(subscribe, () => stage.viewOf(position));
}

/** Returns a value derived from the whole board. Renders again only when that value changes. */
export function useBoard<Selected>(stage: BoardStage, select: (board: TileBoard) => Selected): Selected {
  const subscribe = useCallback((onChange: () => void) => stage.watchBoard(onChange), [stage]);
  return useSyncExternalStore(subscribe, () => select(stage.board));
}
