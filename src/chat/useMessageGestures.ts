import { type RefObject, useEffect, useEffectEvent } from 'react';
import { listen } from '../state/listen';
import { followLongPresses } from '../ui/followLongPresses';
import { scaleToScreen, screenSize } from '../ui/units';

interface MessageGestures {
  /** Called when a message is long-pressed or right-clicked. */
  readonly onHold: (bubble: HTMLElement) => void;
  /** Called when a message was pulled to the right for a reply. */
  readonly onPull: (bubble: HTMLElement) => void;
}

const messages = '[data-message]';
/** Screen pixels. A shorter movement to the right doesn't pull the message. */
const pullSlop = 10;
/** Design pixels that a message must be pulled for a reply. */
const replyDistance = 150;
/** The message moves by this share of the finger's movement. */
const moveShare = 0.6;

/** Uses one listener for the whole list, since messages are mounted and unmounted all the time while scrolling. */
export function useMessageGestures(
  list: RefObject<HTMLElement | null>,
  { onHold, onPull }: MessageGestures,
  isThere: boolean,
): void {
  const onHeld = useEffectEvent(onHold);
  const onPulled = useEffectEvent(onPull);
  useEffect(() => {
    const element = list.current;
    if (!isThere || !element) return;
    let touch: { readonly bubble: HTMLElement; readonly x: number; readonly y: number } | undefined;
    let pulled: number | undefined;

    const pull = (bubble: HTMLElement, way: number) => {
      const part = Math.min(1, Math.max(0, way) / screenSize().width);
      pulled = Math.min(1, Math.max(0, way) / scaleToScreen(replyDistance));
      bubble.style.translate = part > 0 ? `${part * moveShare * 100}% 0` : '';
      const row = bubble.parentElement!;
      row.style.setProperty('--pulled', String(pulled));
      row.toggleAttribute('data-pulled', pulled > 0);
    };
    const end = (isDone: boolean) => () => {
      const bubble = touch?.bubble;
      const isFar = pulled === 1;
      touch = undefined;
      if (!bubble || pulled === undefined) return;
      pull(bubble, 0);
      pulled = undefined;
      if (isDone && isFar) onPulled(bubble);
    };
    const release = listen(element, {
      pointerdown: (event) => {
        end(false)();
        const bubble = (event.target as Element).closest<HTMLElement>(messages);
        if (!bubble || event.button !== 0 || !event.isPrimary) return;
        touch = { bubble, x: event.clientX, y: event.clientY };
      },
      pointermove: ({ clientX, clientY, pointerId }) => {
        if (!touch) return;
        const [right, down] = [clientX - touch.x, Math.abs(clientY - touch.y)];
        if (pulled === undefined) {
          if (right < pullSlop || right < down || touch.bubble.dataset.answerable === undefined) return;
          element.setPointerCapture(pointerId);
        }
        pull(touch.bubble, right);
      },
      pointerup: end(true),
      pointercancel: end(false),
    });
    const hold = (bubble: HTMLElement) => {
      end(false)();
      onHeld(bubble);
    };
    const releasePresses = followLongPresses(element, hold, messages);
    return () => {
      end(false)();
      release();
      releasePresses();
    };
  }, [list, isThere]);
}
