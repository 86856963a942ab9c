import { type Overlay, openOverlay } from '../overlays/overlays';
import { WaitingOverlay } from './WaitingOverlay';

/** Blurs the page until the returned overlay is closed. The back button does nothing meanwhile. */
export function showWaiting(message?: string): Overlay {
  return openOverlay(<WaitingOverlay message={message} />, { transition: 'none', back: 'stay' });
}
