import { useEffect, useRef } from 'react';
import type { Observable } from 'rxjs';
import type { CanvasSize } from '../records/DrawingData';
import type { Stroke } from './Stroke';
import { StrokeCanvas } from './StrokeCanvas';
import { usePaintOn } from './usePaintOn';

export interface ShownStrokes {
  /** The size in which the strokes come. */
  readonly board: CanvasSize;
  readonly strokes: readonly Stroke[];
  readonly open?: Stroke;
}

interface StrokeViewProps {
  readonly changes: Observable<unknown>;
  readonly content: () => ShownStrokes;
  /** On screen. */
  readonly width: number;
  readonly height: number;
  readonly className?: string;
  /** Drawn by a finger on this screen. */
  readonly isLive?: boolean;
}

/** Strokes on a transparent ground. Paints by itself, past React. */
export function StrokeView({ changes, content, width, height, className, isLive }: StrokeViewProps) {
  const element = useRef<HTMLCanvasElement>(null);
  const canvas = useRef<StrokeCanvas>(undefined);
  usePaintOn(changes, () => {
    if (!element.current) return;
    canvas.current ??= new StrokeCanvas(element.current, isLive);
    const { board, strokes, open } = content();
    canvas.current.resize(board, { width, height });
    canvas.current.show(strokes, open);
  });
  useEffect(() => {
    if (!isLive) return;
    // What is shown past the page's frames can be gone when the player comes back to it.
    const refresh = () => canvas.current?.refresh();
    document.addEventListener('visibilitychange', refresh);
    return () => document.removeEventListener('visibilitychange', refresh);
  }, [isLive]);
  return <canvas ref={element} className={className} style={{ width, height }} />;
}
