import { type RefObject, useEffect, useRef } from 'react';
import { delayed } from '../state/waits';

const pressTime = 450;
/** Further than that the finger is on its way somewhere. */
const slack = 10;

/** Runs the action when the element is held, or asked for by a right click. */
export function useLongPress(element: RefObject<HTMLElement | null>, action: () => void): void {
  const latest = useRef(action);
  latest.current = action;
  useEffect(() => {
    const held = element.current!;
    const listeners = new AbortController();
    const { signal } = listeners;
    let cancel = () => {};
    let start = { x: 0, y: 0 };
    const press = () => {
      cancel();
      navigator.vibrate?.(15);
      latest.current();
    };
    held.addEventListener(
      'pointerdown',
      ({ clientX: x, clientY: y, button, isPrimary }) => {
        cancel();
        if (button !== 0 || !isPrimary) return;
        start = { x, y };
        cancel = delayed(pressTime, press);
      },
      { signal },
    );
    held.addEventListener(
      'pointermove',
      ({ clientX, clientY }) => {
        if (Math.hypot(clientX - start.x, clientY - start.y) > slack) cancel();
      },
      { signal },
    );
    for (const end of ['pointerup', 'pointercancel', 'pointerleave'] as const) {
      held.addEventListener(end, () => cancel(), { signal });
    }
    held.addEventListener(
      'contextmenu',
      (event) => {
        event.preventDefault();
        // Phones ask for the menu with the same long press.
        if ((event as PointerEvent).pointerType !== 'touch') press();
      },
      { signal },
    );
    return () => {
      cancel();
      listeners.abort();
    };
  }, [element]);
}
