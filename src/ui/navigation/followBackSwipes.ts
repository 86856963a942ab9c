import type { Release } from '../../state/Disposer';
import { listen } from '../../state/listen';
import { appNavigator } from './Navigator';

/** Pixels between two pointer events that count as a swipe. */
const swipe = 20;

/** True if the finger is on something that it moves or scrolls: a drawing board, a tile, a list. */
function isMovedItself(element: Element | null): boolean {
  if (!element || element === document.body) return false;
  const { overflowX, overflowY, touchAction } = getComputedStyle(element);
  const scrolls =
    (/auto|scroll/.test(overflowX) && element.scrollWidth > element.clientWidth) ||
    (/auto|scroll/.test(overflowY) && element.scrollHeight > element.clientHeight);
  return (
    scrolls ||
    touchAction === 'none' ||
    element.matches('canvas, input') ||
    isMovedItself(element.parentElement)
  );
}

/** Makes a swipe to the right or down the back action on pages that allow it, since iPhones have no back button. */
export function followBackSwipes(isAllowed = () => appNavigator.top?.swipeBack === true): Release {
  let last: PointerEvent | undefined;
  const begin = (event: PointerEvent) => {
    const isSwipe = event.isPrimary && isAllowed() && !isMovedItself(event.target as Element);
    last = isSwipe ? event : undefined;
  };
  const move = (event: PointerEvent) => {
    if (!last || !event.isPrimary) return;
    const isSwipe = event.clientX - last.clientX > swipe || event.clientY - last.clientY > swipe;
    // Only one back action for each touch, however far it goes.
    last = isSwipe ? undefined : event;
    if (isSwipe) appNavigator.back();
  };
  const end = () => {
    last = undefined;
  };
  return listen(
    window,
    { pointerdown: begin, pointermove: move, pointerup: end, pointercancel: end },
    { capture: true },
  );
}
