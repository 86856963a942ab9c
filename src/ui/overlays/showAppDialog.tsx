import type { ReactNode } from 'react';
import { ModalSheetShell } from './ModalSheetShell';
import type { Overlay } from './overlays';
import { showSheet } from './showSheet';

/** Opens a sheet over the current page. Resolves to the value that it is closed with. */
export function showAppDialog<Result = unknown>(
  content: (sheet: Overlay<Result>) => ReactNode,
  { barrier = 'var(--veil)', dismissible = true } = {},
): Promise<Result | undefined> {
  const sheet = showSheet<Result>((overlay) => <ModalSheetShell>{content(overlay)}</ModalSheetShell>, {
    barrier,
    dismissible,
  });
  return sheet.closed;
}
