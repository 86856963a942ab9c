import { useEffect, useRef, useState } from 'react';

type Clock = () => number;

const remaining = (end: number, clock: Clock) => Math.max(0, end - clock());

/** Milliseconds left until `end`, once a second; at 0 it stops and calls `onEnd` once. */
export function useCountdown(end: number, onEnd?: () => void, clock: Clock = Date.now): number {
  const [left, setLeft] = useState(() => remaining(end, clock));
  const latestOnEnd = useRef(onEnd);
  latestOnEnd.current = onEnd;

  useEffect(() => {
    setLeft(remaining(end, clock));
    const timer = setInterval(() => {
      const now = remaining(end, clock);
      setLeft(now);
      if (now > 0) return;
      clearInterval(timer);
      latestOnEnd.current?.();
    }, 1000);
    return () => clearInterval(timer);
  }, [end, clock]);
  return left;
}
