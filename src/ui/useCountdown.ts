import { useEffect, useRef, useState } from 'react';

const remaining = (end: number) => Math.max(0, end - Date.now());

/** Milliseconds left until `end`, once a second; at 0 it stops and calls `onEnd` once. */
export function useCountdown(end: number, onEnd?: () => void): number {
  const [left, setLeft] = useState(() => remaining(end));
  const latestOnEnd = useRef(onEnd);
  latestOnEnd.current = onEnd;

  useEffect(() => {
    setLeft(remaining(end));
    const timer = setInterval(() => {
      const now = remaining(end);
      setLeft(now);
      if (now > 0) return;
      clearInterval(timer);
      latestOnEnd.current?.();
    }, 1000);
    return () => clearInterval(timer);
  }, [end]);
  return left;
}
