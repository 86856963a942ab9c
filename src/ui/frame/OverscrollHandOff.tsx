import { type ReactNode, type RefObject, type TouchEvent, useRef } from 'react';
import { handOff } from './overscroll';

interface OverscrollHandOffProps {
  /** The page around the list. */
  readonly outer: RefObject<HTMLElement | null>;
  readonly children: ReactNode;
}

/**
 * Lets one pull of the finger move an inner list to its end and then the page around it.
 * Browsers do so for the wheel, but keep a touch with the list in which it began.
 */
export function OverscrollHandOff({ outer, children }: OverscrollHandOffProps) {
  const touch = useRef<{ list: HTMLElement; y: number } | undefined>(undefined);
  const end = () => {
    touch.current = undefined;
  };
  return (
    <div
      style={{ display: 'contents' }}
      onTouchStart={(event) => {
        const list = scrollerOf(event);
        touch.current = list && { list, y: event.touches[0]!.clientY };
      }}
      onTouchMove={(event) => {
        if (!touch.current || !outer.current) return;
        const { list, y } = touch.current;
        const now = event.touches[0]!.clientY;
        touch.current.y = now;
        const pull = y - now;
        const atEnd =
          pull > 0 ? list.scrollTop + list.clientHeight >= list.scrollHeight - 1 : list.scrollTop <= 0;
        if (!atEnd || pull === 0) return;
        const page = outer.current;
        page.scrollTop = handOff(page.scrollTop, page.scrollHeight - page.clientHeight, pull);
      }}
      onTouchEnd={end}
      onTouchCancel={end}
    >
      {children}
    </div>
  );
}

/** The list in which a touch began; none when the finger is on the page itself. */
function scrollerOf({ target, currentTarget }: TouchEvent<HTMLElement>): HTMLElement | undefined {
  for (
    let element = target as HTMLElement | null;
    element && element !== currentTarget;
    element = element.parentElement
  ) {
    const { overflowY } = getComputedStyle(element);
    if ((overflowY === 'auto' || overflowY === 'scroll') && element.scrollHeight > element.clientHeight)
      return element;
  }
  return undefined;
}
