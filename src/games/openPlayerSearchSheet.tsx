import { showSheet } from '../ui/overlays/showSheet';
import { NewGameSheet } from './NewGameSheet';

/** Opens the choice of an opponent above the current page. */
export function openPlayerSearchSheet(): Promise<unknown> {
  return showSheet(<NewGameSheet />, { barrier: 'var(--veil)' }).closed;
}
