import { useEffect, useState } from 'react';
import { nowMillis } from '../backend/clock';

export const wholeSeconds = (milliseconds: number) => Math.ceil(milliseconds / 1000);
export const isOver = (left: number) => left === 0;

/**
 * Returns what `show` makes of the milliseconds left until `end`. Updates once a second until none are left, and only
 * renders when the result changes.
 */
export function useCountdown<Shown>(end: number, show: (left: number) => Shown): Shown {
  const [shown, setShown] = useState(() => show(Math.max(0, end - nowMillis())));
  useEffect(() => {
    const look = () => {
      const left = Math.max(0, end - nowMillis());
      setShown(() => show(left));
      if (left === 0) clearInterval(timer);
    };
    const timer = setInterval(look, 1000);
    look();
    return () => clearInterval(timer);
  }, [end, show]);
  return shown;
}
