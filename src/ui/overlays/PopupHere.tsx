import { type ReactNode, useContext, useEffect, useRef } from 'react';
import { appNavigator } from '../navigation/Navigator';
import { PageKey } from '../navigation/pageHooks';
import { closePopups } from './overlays';
import { showPopup } from './showPopup';

/**
 * Opens a popup while this component is mounted. Later changes of `children` aren't shown, and the back button
 * doesn't close it. It replaces what the player could close on this page: a question may be about what is over now.
 */
export function PopupHere({ children }: { readonly children: ReactNode }) {
  const first = useRef(children);
  const page = useContext(PageKey);
  useEffect(() => {
    // The player has left the page, which is still sliding out.
    if (!appNavigator.stack.value.some(({ key }) => key === page)) return;
    closePopups(page);
    const popup = showPopup(first.current, { back: 'stay', page });
    return () => popup.close();
  }, [page]);
  return null;
}
