import { type PointerEvent as ElementPointerEvent, useRef } from 'react';
import styles from './DrawingCanvasView.module.css';

/** Pixels. A finger that moves less has only tapped the element. */
const minStroke = 6;

/**
 * Returns handlers for an element above the canvas, so that a stroke that begins on it continues on the canvas.
 * `onStroke` is called first and should remove the element.
 */
export function useStrokesBelow(onStroke: () => void) {
  /** The touches on the element. A hand may rest beside the finger that draws. */
  const touches = useRef(new Map<number, PointerEvent>()).current;
  return {
    onPointerDown({ nativeEvent, pointerId, target }: ElementPointerEvent) {
      touches.set(pointerId, nativeEvent);
      // A quick mouse leaves a small element before it has moved far enough.
      (target as Element).setPointerCapture(pointerId);
    },
    onPointerMove({ pointerId, buttons, clientX, clientY }: ElementPointerEvent) {
      const start = touches.get(pointerId);
      // A mouse also moves without a button, for example after the element has vanished under it.
      if (!start || buttons === 0) return;
      if (Math.hypot(clientX - start.clientX, clientY - start.clientY) < minStroke) return;
      touches.clear();
      onStroke();
      drawBelow(start);
    },
    onPointerUp: ({ pointerId }: ElementPointerEvent) => void touches.delete(pointerId),
  };
}

function drawBelow(down: PointerEvent): void {
  const below = document.elementsFromPoint(down.clientX, down.clientY);
  const canvas = below.find((element) => element.classList.contains(styles.pointer!));
  canvas?.dispatchEvent(new PointerEvent('pointerdown', down));
}
