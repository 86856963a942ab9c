import type { Release } from '../state/Disposer';
import { listen } from '../state/listen';
import { delayed } from '../state/waits';

const pressTime = 450;
/** Screen pixels. A shorter movement still counts as a press. */
const pressSlop = 10;

/**
 * Calls `onPress` after a long press or right click, with the part of the element that matches the selector. Nothing
 * happens where none does. A long press doesn't count as a tap as well.
 */
export function followLongPresses(
  element: HTMLElement,
  onPress: (part: HTMLElement) => void,
  selector = '*',
): Release {
  let start = { x: 0, y: 0 };
  let cancel: Release = () => {};
  let isPressed = false;

  const press = ({ target }: Event) => {
    const part = (target as Element).closest<HTMLElement>(selector);
    if (!part) return;
    cancel();
    isPressed = true;
    navigator.vibrate?.(15);
    onPress(part);
  };
  const end = () => cancel();

  const release = listen(
    element,
    {
      pointerdown: (event) => {
        cancel();
        isPressed = false;
        if (event.button !== 0 || !event.isPrimary) return;
        start = { x: event.clientX, y: event.clientY };
        cancel = delayed(pressTime, () => press(event));
      },
      pointermove: ({ clientX, clientY }) => {
        if (Math.hypot(clientX - start.x, clientY - start.y) > pressSlop) cancel();
      },
      pointerup: end,
      pointercancel: end,
      click: (event) => {
        // Keys click without a pointer; their clicks have no detail.
        if (isPressed && event.detail > 0) event.stopPropagation();
        isPressed = false;
      },
      contextmenu: (event) => {
        event.preventDefault();
        // On touch screens a long press also opens the context menu; it has been handled already.
        if ((event as PointerEvent).pointerType !== 'touch') press(event);
      },
    },
    { capture: true },
  );
  return () => {
    cancel();
    release();
  };
}
