import type { ReactElement } from 'react';
import { type Overlay, openOverlay } from './overlays';

export const openSettingsSheet = (sheet: ReactElement): Overlay =>
  openOverlay(sheet, { transition: 'sheet', barrier: 'rgb(0 0 0 / 0.7)', dismissible: true });
