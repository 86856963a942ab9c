import { type Overlay, openOverlay } from '../overlays/overlays';
import { WaitingOverlay } from './WaitingOverlay';

/** Blurs the page until the returned overlay is closed. The back button does nothing meanwhile. */
export function showWaiting(message?: string): Overlay {
  return openOverlay(<WaitingOverlay message={message} />, { transition: 'none', back: 'stay' });
}

/** Blurs the page while the work is going on, or until the page that it opens covers this one. */
export async function whileWaiting<Result>(work: () => Promise<Result>, message?: string): Promise<Result> {
  const waiting = showWaiting(message);
  try {
    return await work();
  } finally {
    waiting.close();
  }
}
