import type { ReactNode } from 'react';
import { type Overlay, type OverlayOptions, openOverlay } from './overlays';

/**
 * Opens a popup above the current page and returns at once; the returned overlay's `closed` tells when it closes. The
 * view fills the stage and has a backdrop of its own. A tap beside it doesn't close it.
 */
export function showPopup<Result = unknown>(
  view: ReactNode | ((popup: Overlay<Result>) => ReactNode),
  options: Pick<OverlayOptions, 'over' | 'back' | 'page'> = {},
): Overlay<Result> {
  return openOverlay(view, options);
}
