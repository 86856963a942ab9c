import { type PointerEvent as ElementPointerEvent, useRef } from 'react';
import styles from './DrawingCanvasView.module.css';

/** Pixels. A finger that moves less has only tapped the element. */
const minStroke = 6;

/**
 * Returns handlers for an element above the canvas, so that a stroke that begins on it continues on the canvas.
 * `onStroke` is called first and should remove the element.
 */
export function useStrokesBelow(onStroke: () => void) {
  const down = useRef<PointerEvent>(undefined);
  const forget = () => {
    down.current = undefined;
  };
  return {
    onPointerDown({ nativeEvent, target }: ElementPointerEvent) {
      down.current = nativeEvent;
      // A quick mouse leaves a small element before it has moved far enough.
      (target as Element).setPointerCapture(nativeEvent.pointerId);
    },
    onPointerMove({ buttons, clientX, clientY }: ElementPointerEvent) {
      const start = down.current;
      // A mouse also moves without a button, for example after the element has vanished under it.
      if (!start || buttons === 0) return;
      if (Math.hypot(clientX - start.clientX, clientY - start.clientY) < minStroke) return;
      forget();
      onStroke();
      drawBelow(start);
    },
    onPointerUp: forget,
  };
}

function drawBelow(down: PointerEvent): void {
  const below = document.elementsFromPoint(down.clientX, down.clientY);
  const canvas = below.find((element) => element.classList.contains(styles.pointer!));
  canvas?.dispatchEvent(new PointerEvent('pointerdown', down));
}
