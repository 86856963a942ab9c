import { type RefObject, useEffect, useRef } from 'react';
import { scaleToScreen, screenSize } from '../ui/units';

/** Design pixels that the finger has to go. */
const wayToReply = 150;
/** Below that a finger only trembles. */
const slack = 10;
/** The message follows by a part of the way. */
const follow = 0.6;

/** Pulls what stands in the row to the right; far enough, it acts when the finger leaves. */
export function useSwipe(row: RefObject<HTMLElement | null>, action: (() => void) | undefined): void {
  const latest = useRef(action);
  latest.current = action;
  const isWanted = action !== undefined;
  useEffect(() => {
    if (!isWanted) return;
    const element = row.current!;
    const listeners = new AbortController();
    const { signal } = listeners;
    let start: { readonly x: number; readonly y: number; readonly id: number } | undefined;
    let pulled = 0;
    let isPulling = false;
    const show = (way: number) => {
      pulled = Math.min(1, Math.max(0, way) / scaleToScreen(wayToReply));
      element.style.setProperty('--pulled', String(pulled));
      const message = element.lastElementChild as HTMLElement;
      const part = Math.min(1, Math.max(0, way) / screenSize().width);
      message.style.translate = part > 0 ? `${part * follow * 100}% 0` : '';
    };
    element.addEventListener(
      'pointerdown',
      ({ clientX: x, clientY: y, pointerId: id, isPrimary }) => {
        start = isPrimary ? { x, y, id } : undefined;
      },
      { signal },
    );
    element.addEventListener(
      'pointermove',
      ({ clientX, clientY, pointerId }) => {
        if (start?.id !== pointerId) return;
        const way = clientX - start.x;
        if (!isPulling) {
          if (way < slack || way < Math.abs(clientY - start.y)) return;
          isPulling = true;
          element.setPointerCapture(pointerId);
        }
        show(way);
      },
      { signal },
    );
    const end = (isDone: boolean) => () => {
      start = undefined;
      isPulling = false;
      const isFar = pulled === 1;
      show(0);
      if (isDone && isFar) latest.current?.();
    };
    element.addEventListener('pointerup', end(true), { signal });
    element.addEventListener('pointercancel', end(false), { signal });
    return () => listeners.abort();
  }, [row, isWanted]);
}
