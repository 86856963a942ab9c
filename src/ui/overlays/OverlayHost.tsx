import type { ReactNode } from 'react';
import styles from './OverlayHost.module.css';
import { OverlayLayer } from './OverlayLayer';
import { ToastLayer } from './ToastLayer';

/** The stage: the pages, and above them whatever the game says to the player on any page. */
export function OverlayHost({ children }: { children: ReactNode }) {
  return (
    <div className={styles.stage} data-stage>
      {children}
      <OverlayLayer />
      <ToastLayer />
    </div>
  );
}
