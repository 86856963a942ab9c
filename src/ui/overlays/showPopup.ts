import type { ReactNode } from 'react';
import { type Overlay, type OverlayOptions, openOverlay } from './overlays';

/**
 * Shows a popup view above the current page and returns at once; `closed` of the answer tells when it is gone.
 * The view fills the stage and brings its own backdrop. A tap beside it doesn't close it.
 */
export function showPopup<Result = unknown>(
  view: ReactNode | ((popup: Overlay<Result>) => ReactNode),
  options: Pick<OverlayOptions, 'over' | 'back'> = {},
): Overlay<Result> {
  return openOverlay(view, options);
}
