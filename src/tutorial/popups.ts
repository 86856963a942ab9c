import { useEffect, useState } from 'react';
import { skip, take } from 'rxjs';
import { delayed } from '../state/waits';
import { type Motion, motions } from '../ui/motion/motions';
import { appNavigator } from '../ui/navigation/Navigator';
import { playSound, stopSound } from '../ui/playSound';

export const grow: Motion = { ...motions.grow, duration: 400 };
/** Starts lower by `distance` design pixels and then moves up to make room for what follows. */
export const fromBelow = (distance: number): Motion => ({
  frames: [{ translate: `0 calc(${distance} * var(--u))` }, { translate: '0 0' }],
  duration: 400,
  easing: 'ease-in-out',
});

type TimedSound = readonly [time: number, ...sound: Parameters<typeof playSound>];

/**
 * Plays the sounds of a popup. When the popup closes, pending ones are cancelled; when its page is left, running ones
 * stop, too.
 */
export function useSounds(sounds: readonly TimedSound[]): void {
  const [first] = useState(sounds);
  useEffect(() => {
    const cancels = first.map(([time, ...sound]) => delayed(time, () => playSound(...sound)));
    // Stops as soon as another page opens, since this one stays mounted while it slides away.
    const leaving = appNavigator.stack.pipe(skip(1), take(1)).subscribe(() => {
      for (const [, , channel = 0] of first) stopSound(channel);
    });
    return () => {
      leaving.unsubscribe();
      for (const cancel of cancels) cancel();
    };
  }, [first]);
}
