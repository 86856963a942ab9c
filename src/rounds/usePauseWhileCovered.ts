import { useEffect, useRef, useState } from 'react';
import { watchLifecycle } from '../device/Lifecycle';
import { useOnTop } from '../ui/navigation/pageHooks';

/** Pauses a replay while the shop, another page or another app covers it. */
export function usePauseWhileCovered(pause: () => void, resume: () => void): void {
  const isOnTop = useOnTop();
  const [isAway, setAway] = useState(false);
  useEffect(() => watchLifecycle((state) => setAway(state === 'paused')), []);
  const isSeen = isOnTop && !isAway;
  const wasCovered = useRef(false);
  const latest = useRef({ pause, resume });
  latest.current = { pause, resume };
  useEffect(() => {
    if (!isSeen) latest.current.pause();
    else if (wasCovered.current) latest.current.resume();
    wasCovered.current = !isSeen;
  }, [isSeen]);
}
