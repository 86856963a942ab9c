import { useContext } from 'react';
import { appNavigator } from '../navigation/Navigator';
import { CurrentOverlay } from './overlays';

/** Returns a function that closes the popup or sheet that the component is part of, or else its page. */
export function useClose(): (result?: unknown) => void {
  const overlay = useContext(CurrentOverlay);
  return (result) => (overlay ? overlay.close(result) : appNavigator.pop(result));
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
