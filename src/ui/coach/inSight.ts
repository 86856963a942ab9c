import { delayMilliseconds } from '../../state/waits';
import { elementOf, type Target } from '../motion/play';

/** Whether the player sees the element: it is on screen, and no page, popup or other tab lies over it. */
export function isInSight(target: Target): boolean {
  const element = elementOf(target);
  if (!element?.checkVisibility()) return false;
  const { left, top, width, height } = element.getBoundingClientRect();
  const hit = document.elementFromPoint(left + width / 2, top + height / 2);
  return hit !== null && element.contains(hit);
}

const checkInterval = 400;

/** Resolves as soon as the player sees the element; false when `isOver` says that nobody waits any more. */
export async function waitUntilInSight(target: Target, isOver: () => boolean): Promise<boolean> {
  while (!isOver()) {
    if (isInSight(target)) return true;
    await delayMilliseconds(checkInterval);
  }
  return false;
}
