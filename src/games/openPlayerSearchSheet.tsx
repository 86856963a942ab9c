import { openOverlay } from '../ui/overlays/overlays';
import { NewGameSheet } from './NewGameSheet';

/** Opens the choice of an opponent above the current page. */
export function openPlayerSearchSheet(): Promise<unknown> {
  return openOverlay(<NewGameSheet />, {
    transition: 'sheet',
    barrier: 'var(--veil)',
    dismissible: true,
  }).closed;
}
