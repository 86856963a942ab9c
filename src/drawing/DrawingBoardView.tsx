import type { DrawingBoard } from './DrawingBoard';
import styles from './DrawingCanvasView.module.css';
import { StrokeView } from './StrokeView';

interface DrawingBoardViewProps {
  readonly board: DrawingBoard;
  readonly width: number;
  readonly height: number;
  readonly className?: string;
}

/** Shows a replay on a transparent ground. Its size is set when the board is started. */
export function DrawingBoardView({ board, width, height, className = '' }: DrawingBoardViewProps) {
  return (
    <StrokeView
      changes={board.currentStrokeChanged}
      content={() => {
        const { strokes, currentStroke, targetSize } = board;
        // An eraser at work has nothing of its own to show; what it rubs out goes when it lifts.
        return { board: targetSize, strokes, open: currentStroke.isEraser ? undefined : currentStroke };
      }}
      width={width}
      height={height}
      className={`${styles.replay} ${className}`}
    />
  );
}
