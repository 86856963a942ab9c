import { useEffect, useRef } from 'react';
import type { Observable } from 'rxjs';
import type { CanvasSize } from '../records/DrawingData';
import { listen } from '../state/listen';
import type { Stroke } from './Stroke';
import { StrokeCanvas } from './StrokeCanvas';
import { usePaintOn } from './usePaintOn';

interface ShownStrokes {
  /** The coordinate size of the strokes. */
  readonly board: CanvasSize;
  readonly strokes: readonly Stroke[];
  readonly open?: Stroke;
}

interface StrokeViewProps {
  readonly changes: Observable<unknown>;
  readonly content: () => ShownStrokes;
  /** In screen pixels. */
  readonly width: number;
  readonly height: number;
  readonly className?: string;
  /** True if the player draws these strokes on this screen. */
  readonly isLive?: boolean;
}

/** Shows strokes on a transparent background. Paints the canvas directly, without React renders. */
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
    // A `desynchronized` canvas can be empty when the player returns to the page.
    return listen(document, { visibilitychange: () => canvas.current?.refresh() });
  }, [isLive]);
  return <canvas ref={element} className={className} style={{ width, height }} />;
}
