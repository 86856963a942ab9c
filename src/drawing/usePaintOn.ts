import { useEffectEvent, useLayoutEffect } from 'react';
import type { Observable } from 'rxjs';
import { oncePerFrame } from '../state/waits';

/** Paints after each render, and in the next frame after `changes` emits. */
export function usePaintOn(changes: Observable<unknown>, paint: () => void): void {
  const paintLatest = useEffectEvent(paint);
  useLayoutEffect(() => paintLatest());
  useLayoutEffect(() => {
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
