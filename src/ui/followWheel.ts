import type { Release } from '../state/Disposer';
import { listen } from '../state/listen';

const canScroll = (overflow: string) => overflow === 'auto' || overflow === 'scroll';

/** Returns the row below the pointer that is wider than its place, unless the page around it scrolls up and down. */
function rowAt(target: Element | null): Element | undefined {
  let row: Element | undefined;
  for (let element = target; element; element = element.parentElement) {
    const { overflowX, overflowY, scrollSnapType } = getComputedStyle(element);
    if (canScroll(overflowY) && element.scrollHeight > element.clientHeight) return undefined;
    // Rows that snap have buttons of their own or hide something.
    if (!canScroll(overflowX) || scrollSnapType !== 'none') continue;
    if (element.scrollWidth > element.clientWidth) row ??= element;
  }
  return row;
}

/** Scrolls rows by a mouse wheel, which by itself only moves up and down. */
export function followWheel(): Release {
  return listen(window, {
    wheel({ target, deltaX, deltaY }) {
      if (deltaX === 0) rowAt(target as Element)?.scrollBy({ left: deltaY });
    },
  });
}
