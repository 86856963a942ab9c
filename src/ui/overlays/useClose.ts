import { useContext } from 'react';
import { appNavigator } from '../navigation/Navigator';
import { PageKey } from '../navigation/pageHooks';
import { CurrentOverlay } from './overlays';

/**
 * Returns a function that closes the popup or sheet that the component is part of, or else its page, also while another
 * one lies above that.
 */
export function useClose(): (result?: unknown) => void {
  const overlay = useContext(CurrentOverlay);
  const page = useContext(PageKey);
  return (result) => {
    if (overlay) overlay.close(result);
    else if (page !== undefined) appNavigator.remove(page, result);
  };
}

/**
 * For buttons of a popup or sheet: returns a function that adds the closing to an action. It comes first, so that what
 * the action opens lies above the page and not above the popup.
 */
export function useCloseAnd(): (action?: () => unknown) => () => unknown {
  const close = useClose();
  return (action) => () => {
    close();
    return action?.();
  };
}
