import { delayMilliseconds } from '../../state/waits';
import { elementOf, type Target } from '../motion/play';

/** True if the player sees the element: it is on screen, and no other page, popup or tab covers it. */
export function isInSight(target: Target): boolean {
  const element = elementOf(target);
  if (!element) return false;
  const { left, top, width, height } = element.getBoundingClientRect();
  const hit = document.elementFromPoint(left + width / 2, top + height / 2);
  // A button's touch area lies over its content.
  return hit !== null && (element.closest('button') ?? element).contains(hit);
}

const checkInterval = 400;

/** Resolves to true as soon as the player sees the element, or to false once `isOver` returns true. */
export async function waitUntilInSight(target: Target, isOver: () => boolean): Promise<boolean> {
  while (!isOver()) {
    if (isInSight(target)) return true;
    await delayMilliseconds(checkInterval);
  }
  return false;
}
