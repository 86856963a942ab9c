import { type ReactNode, useEffect, useRef } from 'react';
import { showPopup } from './showPopup';

/**
 * Opens a popup while this component is mounted. Later changes of `children` aren't shown, and the back button
 * doesn't close it.
 */
export function PopupHere({ children }: { readonly children: ReactNode }) {
  const first = useRef(children);
  useEffect(() => {
    const popup = showPopup(first.current, { back: 'stay' });
    return () => popup.close();
  }, []);
  return null;
}
