import type { ReactNode } from 'react';
import { ModalSheetShell } from './ModalSheetShell';
import { type Overlay, openOverlay } from './overlays';

/** Opens a sheet over the current page. Resolves to the value that it is closed with. */
export function showAppDialog<Result = unknown>(
  content: (sheet: Overlay<Result>) => ReactNode,
  { barrier = 'var(--veil)', dismissible = true }: { barrier?: string; dismissible?: boolean } = {},
): Promise<Result | undefined> {
  const sheet = openOverlay<Result>((overlay) => <ModalSheetShell>{content(overlay)}</ModalSheetShell>, {
    transition: 'sheet',
    barrier,
    dismissible,
  });
  return sheet.closed;
}
