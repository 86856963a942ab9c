import { type MouseEvent, type ReactNode, useEffect, useRef, useState } from 'react';
import { listen } from '../../state/listen';
import { hasAppearedSince } from '../appearances';
import { followMissedTaps } from '../followMissedTaps';
import { appNavigator } from '../navigation/Navigator';
import { StrayTaps } from '../StrayTaps';
import styles from './OverlayHost.module.css';
import { OverlayLayer } from './OverlayLayer';
import { closeTopPopup } from './overlays';
import { ToastLayer } from './ToastLayer';

/** The stage: the pages, and above them popups and toasts that aren't part of a page. */
export function OverlayHost({ children }: { children: ReactNode }) {
  useEffect(() => {
    const keydown = ({ key }: KeyboardEvent) => {
      if (key === 'Escape' && !closeTopPopup() && appNavigator.names.length > 1) appNavigator.back();
    };
    return listen(window, { keydown });
  }, []);
  useEffect(followMissedTaps, []);
  const [taps] = useState(() => new StrayTaps());
  /** When fingers touched the screen for the next clicks. Those by screen readers have no touch before them. */
  const presses = useRef<number[]>([]);
  const dropStrayTap = (event: MouseEvent) => {
    const { detail, timeStamp: time, clientX: x, clientY: y } = event;
    const target = event.target as Element;
    // Clicks by keyboard have no position.
    if (detail === 0) return;
    const place = target.closest('[role="dialog"], [data-route]');
    const isStray = taps.isStray({ time, x, y, place });
    // A busy phone may handle a touch only after another page has opened, and a click only after the next touch.
    const pressedAt = presses.current.findLast((press) => press <= time) ?? time;
    presses.current = presses.current.filter((press) => press > time);
    const isEarly = hasAppearedSince(pressedAt, target);
    if (!isStray && !isEarly) return;
    event.stopPropagation();
    event.preventDefault();
  };
  return (
    <div
      className={styles.stage}
      data-stage
      onPointerDownCapture={({ timeStamp }) => {
        presses.current.push(timeStamp);
      }}
      onClickCapture={dropStrayTap}
    >
      {children}
      <OverlayLayer />
      <ToastLayer />
    </div>
  );
}
