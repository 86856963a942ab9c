import type { DrawingBoard } from './DrawingBoard';
import styles from './DrawingCanvasView.module.css';
import { StrokeView } from './StrokeView';

interface DrawingBoardViewProps {
  readonly board: DrawingBoard;
  readonly width: number;
  readonly height: number;
  readonly className?: string;
}

/** Shows a replay on a transparent background. The board's size is set when the replay starts. */
export function DrawingBoardView({ board, width, height, className = '' }: DrawingBoardViewProps) {
  return (
    <StrokeView
      changes={board.currentStrokeChanged}
      content={() => {
        const { strokes, currentStroke, targetSize } = board;
        // An eraser stroke isn't painted while it grows; it takes effect when it ends.
        return { board: targetSize, strokes, open: currentStroke.isEraser ? undefined : currentStroke };
      }}
      width={width}
      height={height}
      className={`${styles.replay} ${className}`}
    />
  );
}
