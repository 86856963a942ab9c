import { useEffect, useState } from 'react';
import type { DrawingData } from '../records/DrawingData';
import { boardRatio } from './boardRatio';
import { DrawingBoard } from './DrawingBoard';
import { DrawingBoardView } from './DrawingBoardView';

interface FinishedDrawingProps {
  readonly drawing: DrawingData;
  /** In screen pixels. */
  readonly width: number;
}

/** Shows a complete drawing without replaying it. */
export function FinishedDrawing({ drawing, width }: FinishedDrawingProps) {
  const [board] = useState(() => new DrawingBoard(drawing));
  useEffect(() => {
    void board.playDrawing();
    board.skipReplayWaits();
    return () => board.pauseDrawingBoard();
  }, [board]);
  return <DrawingBoardView board={board} width={width} height={width / boardRatio} />;
}
