import { useEffect, useRef } from 'react';
import { listen } from '../../state/listen';

/** Calls `onTouch` whenever the player touches the screen or presses a key, including each move of the pen. */
export function useTouches(onTouch: () => void): void {
  const latest = useRef(onTouch);
  latest.current = onTouch;
  useEffect(() => {
    const touch = (event: Event) => {
      if (event instanceof PointerEvent && event.buttons === 0) return;
      latest.current();
    };
    return listen(window, { pointerdown: touch, pointermove: touch, keydown: touch }, { capture: true });
  }, []);
}
