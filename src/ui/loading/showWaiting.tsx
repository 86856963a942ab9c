import type { Release } from '../../state/Disposer';
import { inNextFrame } from '../../state/waits';
import { openOverlay } from '../overlays/overlays';
import { WaitingOverlay } from './WaitingOverlay';

/** Blurs the page until the returned function is called. The back button does nothing meanwhile. */
export function showWaiting(message?: string): Release {
  const { close } = openOverlay(<WaitingOverlay message={message} />, { transition: 'none', back: 'stay' });
  // A page that opens right afterwards then slides over the blur.
  return () => inNextFrame(close);
}

/** Blurs the page while the work is going on. */
export async function whileWaiting<Result>(work: () => Promise<Result>, message?: string): Promise<Result> {
  const endWaiting = showWaiting(message);
  try {
    return await work();
  } finally {
    endWaiting();
  }
}
