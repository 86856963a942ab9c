import type { ReactNode } from 'react';
import { type Overlay, openOverlay } from './overlays';

/** Opens a sheet at the lower edge. A tap beside it closes it. */
export const showSheet = <Result = unknown>(
  view: ReactNode | ((sheet: Overlay<Result>) => ReactNode),
  { barrier = 'rgb(0 0 0 / 0.7)', dismissible = true } = {},
): Overlay<Result> => openOverlay(view, { transition: 'sheet', barrier, dismissible });
