import { useLayoutEffect, useRef } from 'react';
import type { DrawingBoard } from './DrawingBoard';
import styles from './DrawingCanvasView.module.css';
import { beforeNextFrame } from './frameTasks';
import { StrokeCanvas } from './StrokeCanvas';

interface DrawingBoardViewProps {
  readonly board: DrawingBoard;
  readonly width: number;
  readonly height: number;
  readonly className?: string;
}

/** Shows a replay on a transparent ground. Who starts the board gives it its size. */
export function DrawingBoardView({ board, width, height, className = '' }: DrawingBoardViewProps) {
  const element = useRef<HTMLCanvasElement>(null);
  const canvas = useRef<StrokeCanvas>(undefined);

  useLayoutEffect(() => {
    const paint = () => {
      if (!element.current) return;
      canvas.current ??= new StrokeCanvas(element.current);
      canvas.current.resize(board.targetSize, { width, height });
      const { strokes, currentStroke } = board;
      // An eraser at work has nothing of its own to show; what it rubs out goes when it lifts.
      canvas.current.show(strokes, currentStroke.isEraser ? undefined : currentStroke);
    };
    paint();
    let cancel = () => {};
    const subscription = board.currentStrokeChanged.subscribe(() => {
      cancel = beforeNextFrame(paint);
    });
    return () => {
      subscription.unsubscribe();
      cancel();
    };
  }, [board, width, height]);

  return <canvas ref={element} className={`${styles.replay} ${className}`} style={{ width, height }} />;
}
