import { useEffect, useLayoutEffect, useRef } from 'react';
import type { CanvasSize } from '../records/DrawingData';
import styles from './DrawingCanvasView.module.css';
import type { DrawingLayer } from './DrawingLayer';
import { beforeNextFrame } from './frameTasks';
import { StrokeCanvas } from './StrokeCanvas';

interface StrokeLayerProps {
  readonly layer: DrawingLayer;
  /** The size in which the strokes were drawn. */
  readonly board: CanvasSize;
  /** The size on screen. */
  readonly width: number;
  readonly height: number;
}

/** Shows a drawing while it is made. Paints by itself, past React. */
export function StrokeLayer({ layer, board, width, height }: StrokeLayerProps) {
  const element = useRef<HTMLCanvasElement>(null);
  const canvas = useRef<StrokeCanvas>(undefined);
  const latestLayer = useRef(layer);
  latestLayer.current = layer;

  const paint = useRef(() => {
    const { strokes, currentStroke, isDrawing } = latestLayer.current;
    if (isDrawing) canvas.current?.show(strokes.slice(0, -1), currentStroke);
    else canvas.current?.show(strokes);
  }).current;

  useLayoutEffect(() => {
    if (element.current) canvas.current ??= new StrokeCanvas(element.current);
    canvas.current?.resize(board, { width, height });
    paint();
  }, [board, width, height, paint]);

  useEffect(() => {
    paint();
    let cancel = () => {};
    const subscription = layer.changes.subscribe(() => {
      cancel = beforeNextFrame(paint);
    });
    return () => {
      subscription.unsubscribe();
      cancel();
    };
  }, [layer, paint]);

  return <canvas ref={element} className={styles.strokes} style={{ width, height }} />;
}
