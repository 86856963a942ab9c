import { useEffect, useRef } from 'react';
import { useInSight } from '../ui/navigation/pageHooks';

/** Pauses a replay while the shop, another page or another app covers it. */
export function usePauseWhileCovered(pause: () => void, resume: () => void): void {
  const isSeen = useInSight();
  const wasCovered = useRef(false);
  const latest = useRef({ pause, resume });
  latest.current = { pause, resume };
  useEffect(() => {
    if (!isSeen) latest.current.pause();
    else if (wasCovered.current) latest.current.resume();
    wasCovered.current = !isSeen;
  }, [isSeen]);
}
