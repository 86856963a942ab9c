import { type MouseEvent, type ReactNode, useEffect, useState } from 'react';
import { listen } from '../../state/listen';
import { appearanceOf } from '../appearances';
import { followMissedTaps } from '../followMissedTaps';
import { isKey } from '../isKey';
import { appNavigator } from '../navigation/Navigator';
import { StrayTaps } from '../StrayTaps';
import styles from './OverlayHost.module.css';
import { OverlayLayer } from './OverlayLayer';
import { closeTopPopup } from './overlays';
import { ToastLayer } from './ToastLayer';

/** The stage: the pages, and above them popups and toasts that aren't part of a page. */
export function OverlayHost({ children }: { children: ReactNode }) {
  useEffect(() => {
    const keydown = (event: KeyboardEvent) => {
      // A held key would press a button again and again, and pay each time, or close one page after the other.
      if (event.repeat) {
        if (isKey(event, 'Enter') && event.target instanceof HTMLButtonElement) event.preventDefault();
      } else if (isKey(event, 'Escape') && !closeTopPopup() && appNavigator.names.length > 1) {
        appNavigator.back();
      }
    };
    return listen(window, { keydown });
  }, []);
  useEffect(followMissedTaps, []);
  const [taps] = useState(() => new StrayTaps());
  const dropStrayTap = (event: MouseEvent) => {
    const { detail, timeStamp: time, clientX: x, clientY: y } = event;
    // Clicks by keyboard have no position.
    if (detail === 0) return;
    const target = event.target as Element;
    const place = target.closest('[role="dialog"], [data-route]');
    if (!taps.isStray({ time, x, y, place, appearedAt: appearanceOf(target) })) return;
    event.stopPropagation();
    event.preventDefault();
  };
  return (
    <div
      className={styles.stage}
      data-stage
      onPointerDownCapture={({ timeStamp }) => taps.noteTouch(timeStamp)}
      onClickCapture={dropStrayTap}
    >
      {children}
      <OverlayLayer />
      <ToastLayer />
    </div>
  );
}
