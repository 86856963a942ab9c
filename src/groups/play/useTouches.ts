import { useEffect, useEffectEvent } from 'react';
import { listen } from '../../state/listen';

/** Calls `onTouch` whenever the player touches the screen or presses a key, including each move of the pen. */
export function useTouches(onTouch: () => void): void {
  const touch = useEffectEvent((event: Event) => {
    if (!(event instanceof PointerEvent && event.buttons === 0)) onTouch();
  });
  useEffect(
    () => listen(window, { pointerdown: touch, pointermove: touch, keydown: touch }, { capture: true }),
    [],
  );
}
