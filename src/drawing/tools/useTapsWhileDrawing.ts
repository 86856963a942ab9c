import { type TouchEvent, useRef } from 'react';

/**
 * Returns handlers for an element with buttons that are tapped while the other hand draws. Browsers only make clicks of
 * taps while no other finger is on the screen.
 */
export function useTapsWhileDrawing() {
  const isAlone = useRef(true);
  return {
    onTouchStart({ touches }: TouchEvent) {
      isAlone.current = touches.length === 1;
    },
    onTouchEnd(event: TouchEvent) {
      const { target, touches, changedTouches, cancelable } = event;
      // It can't be cancelled after scrolling.
      if (!cancelable || (isAlone.current && touches.length === 0)) return;
      const { clientX, clientY } = changedTouches[0]!;
      const button = (target as Element).closest('button');
      if (!button?.contains(document.elementFromPoint(clientX, clientY))) return;
      // In case a browser makes a click of it after all.
      event.preventDefault();
      button.click();
    },
  };
}
