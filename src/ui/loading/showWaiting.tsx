import { type Overlay, openOverlay } from '../overlays/overlays';
import { WaitingOverlay } from './WaitingOverlay';

/** Blurs the page until the answer is closed; the back action waits too. */
export function showWaiting(message?: string): Overlay {
  return openOverlay(<WaitingOverlay message={message} />, { transition: 'none', back: 'stay' });
}
