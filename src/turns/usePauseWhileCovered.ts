import { useEffect, useRef } from 'react';
import { useOnTop } from '../ui/navigation/pageHooks';

/** A replay waits while the shop or another page lies over it. */
export function usePauseWhileCovered(pause: () => void, resume: () => void): void {
  const isOnTop = useOnTop();
  const wasCovered = useRef(false);
  const latest = useRef({ pause, resume });
  latest.current = { pause, resume };
  useEffect(() => {
    if (!isOnTop) latest.current.pause();
    else if (wasCovered.current) latest.current.resume();
    wasCovered.current = !isOnTop;
  }, [isOnTop]);
}
