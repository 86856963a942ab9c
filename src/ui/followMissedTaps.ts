import type { Release } from '../state/Disposer';
import { listen } from '../state/listen';

/** Milliseconds. A hand that rests on a button for longer beside another finger, or moves a list, doesn't tap. */
const longestTap = 500;
/** Pixels. Every browser makes a click of a touch that slips less. */
const harmlessSlip = 8;
/** Pixels. A finger that moves farther doesn't tap. */
const farthestSlip = 18;
/** Milliseconds. A list that moves sends scroll events more often. */
const scrollPause = 100;

interface Touch {
  /** Milliseconds. */
  readonly time: number;
  readonly x: number;
  readonly y: number;
}

const textField = 'input:read-write, textarea';

/**
 * Makes taps of touches of which browsers make no click: those beside another finger, and on Android also those that
 * slip by more than 8 pixels, or last half a second, for which it asks for a menu. While a finger draws on a
 * `data-board`, the same hand may touch anything, so that only buttons in a `data-while-drawing="yes"` answer.
 */
export function followMissedTaps(): Release {
  const starts = new Map<number, Touch>();
  let isAlone = true;
  let isDrawing = false;
  let isHeld = false;
  /** True once the browser has taken the touch for a scroll. */
  let isTaken = false;
  /** True for a touch that only stops a moving list. */
  let isStopping = false;
  let scrolledAt = Number.NEGATIVE_INFINITY;

  const isMissed = (start: Touch, end: Touch) => {
    const slip = Math.hypot(end.x - start.x, end.y - start.y);
    if (slip > farthestSlip || isStopping) return false;
    const isQuick = end.time - start.time < longestTap;
    if (!isAlone) return isQuick;
    // A busy phone may not have begun to scroll by the time that the finger lifts.
    const hasSlipped = isTaken || slip > harmlessSlip;
    // Who moves a list slowly doesn't tap it.
    return isHeld || (hasSlipped && (isQuick || scrolledAt < start.time));
  };
  const answers = (target: Element) =>
    !isDrawing || target.closest('[data-while-drawing]')?.matches('[data-while-drawing="yes"]');

  return listen(
    window,
    {
      scroll({ timeStamp }) {
        scrolledAt = timeStamp;
      },
      touchstart({ touches, changedTouches, timeStamp: time }) {
        isAlone = touches.length === 1;
        isDrawing = [...touches].some(({ target }) => (target as Element).matches('[data-board]'));
        isHeld = false;
        isTaken = false;
        isStopping = time - scrolledAt < scrollPause;
        if (isAlone) starts.clear();
        for (const { identifier, clientX: x, clientY: y } of changedTouches) {
          starts.set(identifier, { time, x, y });
        }
      },
      pointercancel() {
        isTaken = true;
      },
      contextmenu(event) {
        if ((event as PointerEvent).pointerType !== 'touch') return;
        const target = event.target as Element;
        // In text fields the menu has "Paste".
        isHeld = target.closest('button, label') !== null && !target.matches(textField);
        // A menu would take the touch away. Android also has one for pictures, even for those behind the target.
        if (isHeld || getComputedStyle(target).userSelect !== 'text') event.preventDefault();
      },
      touchend(event) {
        const target = event.target as Element;
        const { identifier, clientX: x, clientY: y } = event.changedTouches[0]!;
        const start = starts.get(identifier);
        const end = { time: event.timeStamp, x, y };
        if (!start || !answers(target) || !isMissed(start, end)) return;
        const touched = target.closest('button') ?? target;
        // The finger may have slipped off a small button, or moved its list along, but nothing may have covered it.
        const isThere = [start, end].some((at) => touched.contains(document.elementFromPoint(at.x, at.y)));
        if (!isThere) return;
        // In case a browser makes a click of it after all.
        if (event.cancelable) event.preventDefault();
        if (target.matches(textField)) (target as HTMLElement).focus();
        const place = { detail: 1, clientX: x, clientY: y };
        const click = new MouseEvent('click', { bubbles: true, cancelable: true, ...place });
        // As for other clicks, the time of the touch: a busy phone may handle it much later.
        Object.defineProperty(click, 'timeStamp', { value: end.time });
        touched.dispatchEvent(click);
      },
    },
    { capture: true },
  );
}
