import type { Release } from '../../state/Disposer';
import { appNavigator } from './Navigator';

/** Pixels between two moves of the finger that make a swipe. */
const swipe = 20;

/** Whether something under the finger is moved itself: a board, a tile, a list that scrolls. */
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

/** iPhones have no back button: a swipe to the right or down is the back action on the pages that allow it. */
export function followBackSwipes(isAllowed = () => appNavigator.top?.swipeBack === true): Release {
  let last: PointerEvent | undefined;
  const begin = (event: PointerEvent) => {
    const isSwipe = event.isPrimary && isAllowed() && !isMovedItself(event.target as Element);
    last = isSwipe ? event : undefined;
  };
  const move = (event: PointerEvent) => {
    if (!last || !event.isPrimary) return;
    const isSwipe = event.clientX - last.clientX > swipe || event.clientY - last.clientY > swipe;
    // Once for each touch, however far it goes.
    last = isSwipe ? undefined : event;
    if (isSwipe) appNavigator.back();
  };
  const listening = new AbortController();
  const { signal } = listening;
  addEventListener('pointerdown', begin, { signal, capture: true });
  addEventListener('pointermove', move, { signal, capture: true });
  for (const end of ['pointerup', 'pointercancel']) {
    addEventListener(end, () => (last = undefined), { signal, capture: true });
  }
  return () => listening.abort();
}
