import { useContext } from 'react';
import { appNavigator } from '../navigation/Navigator';
import { CurrentOverlay } from './overlays';

/** Closes what the view stands in: its popup or sheet, else its page. */
export function useClose(): (result?: unknown) => void {
  const overlay = useContext(CurrentOverlay);
  return (result) => (overlay ? overlay.close(result) : appNavigator.pop(result));
}
