import { type TouchEvent, useRef } from 'react';

/** Milliseconds. A hand that rests on a tool for longer doesn't choose it. */
const longestTap = 500;

/**
 * Returns handlers for an element with buttons that are tapped while the other hand draws. Browsers only make clicks of
 * taps while no other finger is on the screen.
 */
export function useTapsWhileDrawing() {
  const start = useRef({ isAlone: true, time: 0 });
  return {
    onTouchStart({ touches, timeStamp }: TouchEvent) {
      start.current = { isAlone: touches.length === 1, time: timeStamp };
    },
    onTouchEnd(event: TouchEvent) {
      const { target, touches, changedTouches, cancelable, timeStamp } = event;
      const { isAlone, time } = start.current;
      // It can't be cancelled after scrolling.
      if (!cancelable || (isAlone && touches.length === 0) || timeStamp - time > longestTap) return;
      const { clientX, clientY } = changedTouches[0]!;
      const button = (target as Element).closest('button');
      if (!button?.contains(document.elementFromPoint(clientX, clientY))) return;
      // In case a browser makes a click of it after all.
      event.preventDefault();
      button.click();
    },
  };
}
