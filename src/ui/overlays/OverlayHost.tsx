import { type ReactNode, useEffect } from 'react';
import styles from './OverlayHost.module.css';
import { OverlayLayer } from './OverlayLayer';
import { closeTopPopup } from './overlays';
import { ToastLayer } from './ToastLayer';

/** The stage: the pages, and above them whatever the game says to the player on any page. */
export function OverlayHost({ children }: { children: ReactNode }) {
  useEffect(() => {
    const onKey = ({ key }: KeyboardEvent) => {
      if (key === 'Escape') closeTopPopup();
    };
    window.addEventListener('keydown', onKey);
    return () => window.removeEventListener('keydown', onKey);
  }, []);
  return (
    <div className={styles.stage} data-stage>
      {children}
      <OverlayLayer />
      <ToastLayer />
    </div>
  );
}
