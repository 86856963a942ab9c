import { useEffect, useEffectEvent, useRef } from 'react';
import { useInSight } from '../ui/navigation/pageHooks';

/** Pauses a replay while the shop, another page or another app covers it. */
export function usePauseWhileCovered(pause: () => void, resume: () => void): void {
  const isSeen = useInSight();
  const wasCovered = useRef(false);
  const follow = useEffectEvent((isSeen: boolean) => {
    if (!isSeen) pause();
    else if (wasCovered.current) resume();
    wasCovered.current = !isSeen;
  });
  useEffect(() => follow(isSeen), [isSeen]);
}
