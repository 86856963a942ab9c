import { delayMilliseconds } from '../../state/waits';

/** Milliseconds. Most taps have led to something by then. */
const patience = 700;
const pulse: Keyframe[] = [
  { filter: 'brightness(1)' },
  { filter: 'brightness(1.4)' },
  { filter: 'brightness(1)' },
];
const pulseTime = 1000;
const maxPulses = 20;

/** Lets a button pulse while the player waits for what it does. Stops when something has come up over the button. */
export async function pulseWhile(work: Promise<unknown>, button: HTMLElement): Promise<void> {
  let isPending = true;
  const end = () => {
    isPending = false;
  };
  work.then(end, end);
  await delayMilliseconds(patience);
  for (let count = 0; count < maxPulses && isPending; count++) {
    if (!button.isConnected || button.closest('[inert]')) return;
    button.animate(pulse, { duration: pulseTime, easing: 'ease-in-out' });
    await delayMilliseconds(pulseTime);
  }
}
