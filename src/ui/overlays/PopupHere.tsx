import { type ReactNode, useEffect, useRef } from 'react';
import { showPopup } from './showPopup';

/** A popup that is open as long as this is rendered, as it was then. The player has to answer it. */
export function PopupHere({ children }: { readonly children: ReactNode }) {
  const first = useRef(children);
  useEffect(() => {
    const popup = showPopup(first.current, { back: 'stay' });
    return () => popup.close();
  }, []);
  return null;
}
