import { type ReactNode, useLayoutEffect, useRef } from 'react';
import { useStream } from '../state/useBloc';
import styles from './DrawingCanvasView.module.css';
import type { DrawingController } from './DrawingController';
import { type PenHandlers, PointerLayer } from './PointerLayer';
import { StrokeView } from './StrokeView';

interface DrawingCanvasViewProps {
  /** In screen pixels. A started drawing keeps its own size in board units. */
  readonly width: number;
  readonly height: number;
  readonly controller: DrawingController;
  readonly pen: PenHandlers;
  /** A tutorial step points at a tool, so the canvas shows without its entrance animation. */
  readonly tutorialHighlight?: boolean;
  readonly animateEntrance?: boolean;
  /** Shown above the strokes: the reference image and its controls. */
  readonly children?: ReactNode;
}

/** The white paper of a drawing screen. */
export function DrawingCanvasView({
  width,
  height,
  controller,
  pen,
  tutorialHighlight = false,
  animateEntrance = true,
  children,
}: DrawingCanvasViewProps) {
  const element = useRef<HTMLDivElement>(null);
  const { mode } = useStream(controller.mode, controller.mode.value);
  const board = controller.boardFor({ width, height });
  const layer =
    (mode === 'trace' || mode === 'preview' ? controller.tracingLayer : undefined) ?? controller.mainLayer;
  const takesPen = mode !== 'position' && mode !== 'startTrace';

  // Read once, so that the animation doesn't run again when the props change.
  const popsIn = useRef(animateEntrance && !tutorialHighlight).current;
  useLayoutEffect(() => {
    if (!popsIn || matchMedia('(prefers-reduced-motion: reduce)').matches) return;
    const entrance = element.current?.animate([{ scale: 0.2 }, { scale: 1 }], {
      delay: 2000,
      duration: 100,
      fill: 'backwards',
    });
    return () => entrance?.cancel();
  }, [popsIn]);

  return (
    <div ref={element} className={styles.canvas} style={{ width, height }}>
      <StrokeView
        changes={layer.changes}
        content={() => ({ board, strokes: layer.strokes, open: layer.currentStroke })}
        width={width}
        height={height}
        className={styles.strokes}
        isLive
      />
      {takesPen && <PointerLayer board={board} pen={pen} />}
      {children}
    </div>
  );
}
