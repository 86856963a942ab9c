import { type ReactNode, useEffect, useRef } from 'react';
import { appNavigator } from '../navigation/Navigator';
import { currentOverlays } from './overlays';
import { showPopup } from './showPopup';

/**
 * Opens a popup while this component is mounted. Later changes of `children` aren't shown, and the back button
 * doesn't close it. It replaces what the player could close on the page: a question may be about what is over now.
 */
export function PopupHere({ children }: { readonly children: ReactNode }) {
  const first = useRef(children);
  useEffect(() => {
    for (const { page, back, overlay } of currentOverlays()) {
      if (page === appNavigator.top?.key && back === 'close') overlay.close();
    }
    const popup = showPopup(first.current, { back: 'stay' });
    return () => popup.close();
  }, []);
  return null;
}
