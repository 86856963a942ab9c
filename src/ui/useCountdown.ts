import { useEffect, useState } from 'react';
import { interval, map, startWith, switchMap, takeWhile } from 'rxjs';
import { clockJumps, nowMillis } from '../backend/clock';

export const wholeSeconds = (milliseconds: number) => Math.ceil(milliseconds / 1000);
export const isOver = (left: number) => left === 0;

/**
 * Returns what `show` makes of the milliseconds left until `end`. Updates once a second until none are left, and only
 * renders when the result changes.
 */
export function useCountdown<Shown>(end: number, show: (left: number) => Shown): Shown {
  const [shown, setShown] = useState(() => show(Math.max(0, end - nowMillis())));
  useEffect(() => {
    const countdown = interval(1000).pipe(
      startWith(0),
      map(() => Math.max(0, end - nowMillis())),
      takeWhile((left) => left > 0, true),
    );
    // It may only have seemed to be over, on a phone whose clock was changed for a while.
    const looks = clockJumps.pipe(
      startWith(undefined),
      switchMap(() => countdown),
    );
    const looking = looks.subscribe((left) => setShown(() => show(left)));
    return () => looking.unsubscribe();
  }, [end, show]);
  return shown;
}
