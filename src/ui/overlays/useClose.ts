import { useContext } from 'react';
import { appNavigator } from '../navigation/Navigator';
import { CurrentOverlay } from './overlays';

/** Returns a function that closes the popup or sheet that the component is part of, or else its page. */
export function useClose(): (result?: unknown) => void {
  const overlay = useContext(CurrentOverlay);
  return (result) => (overlay ? overlay.close(result) : appNavigator.pop(result));
}
