import { useLayoutEffect, useRef } from 'react';
import type { Observable } from 'rxjs';
import { oncePerFrame } from '../state/waits';

/** Paints after each render, and in the next frame after `changes` emits. */
export function usePaintOn(changes: Observable<unknown>, paint: () => void): void {
  const latest = useRef(paint);
  latest.current = paint;
  useLayoutEffect(() => latest.current());
  useLayoutEffect(() => {
    const paintLatest = () => latest.current();
    let cancel = () => {};
    const subscription = changes.subscribe(() => {
      cancel = oncePerFrame(paintLatest);
    });
    return () => {
      subscription.unsubscribe();
      cancel();
    };
  }, [changes]);
}
