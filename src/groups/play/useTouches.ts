import { useEffect, useRef } from 'react';

/** Calls `onTouch` whenever the player touches the screen or presses a key, including each move of the pen. */
export function useTouches(onTouch: () => void): void {
  const latest = useRef(onTouch);
  latest.current = onTouch;
  useEffect(() => {
    const touch = (event: Event) => {
      if (event instanceof PointerEvent && event.buttons === 0) return;
      latest.current();
    };
    const signs = ['pointerdown', 'pointermove', 'keydown'] as const;
    for (const sign of signs) window.addEventListener(sign, touch, true);
    return () => {
      for (const sign of signs) window.removeEventListener(sign, touch, true);
    };
  }, []);
}
