import { openOverlay } from '../ui/overlays/overlays';
import { NewGameSheet } from './NewGameSheet';

/** Lets the player choose somebody for a new game, above the page on top. */
export function openPlayerSearchSheet(): Promise<unknown> {
  return openOverlay(<NewGameSheet />, {
    transition: 'sheet',
    barrier: 'var(--veil)',
    dismissible: true,
  }).closed;
}
