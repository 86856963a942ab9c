import { useEffect, useState } from 'react';
import { skip, take } from 'rxjs';
import { delayed } from '../state/waits';
import { type Motion, motions } from '../ui/motion/motions';
import { appNavigator } from '../ui/navigation/Navigator';
import { playSound, stopSound } from '../ui/playSound';
import styles from './popups.module.css';

/** What the popups of the first game have in common. */
export const popupStyles = styles;

export const grow: Motion = { ...motions.grow, duration: 400 };
/** Waits a little lower, in design pixels, and then makes room for what follows. */
export const fromBelow = (distance: number): Motion => ({
  frames: [{ translate: `0 calc(${distance} * var(--u))` }, { translate: '0 0' }],
  duration: 400,
  easing: 'ease-in-out',
});

type TimedSound = readonly [time: number, ...sound: Parameters<typeof playSound>];

/** Sounds of a popup; those that are still to come end with it, the others when its page is left. */
export function useSounds(sounds: readonly TimedSound[]): void {
  const [first] = useState(sounds);
  useEffect(() => {
    const cancels = first.map(([time, ...sound]) => delayed(time, () => playSound(...sound)));
    // At once when another page opens: the popup itself still stands while it slides away.
    const leaving = appNavigator.stack.pipe(skip(1), take(1)).subscribe(() => {
      for (const [, , channel = 0] of first) stopSound(channel);
    });
    return () => {
      leaving.unsubscribe();
      for (const cancel of cancels) cancel();
    };
  }, [first]);
}
