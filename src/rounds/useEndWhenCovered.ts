import { useContext, useEffect } from 'react';
import { delayed } from '../state/waits';
import { appNavigator } from '../ui/navigation/Navigator';
import { IsCovered, PageKey } from '../ui/navigation/pageHooks';

/** Milliseconds for which the page above has the phone to itself. */
const pause = 500;

/** Removes the calling page, whose turn is over, when the next turn has opened above it. */
export function useEndWhenCovered(): void {
  const page = useContext(PageKey);
  const isCovered = useContext(IsCovered);
  useEffect(() => {
    if (isCovered && page !== undefined) return delayed(pause, () => appNavigator.remove(page));
  }, [isCovered, page]);
}
