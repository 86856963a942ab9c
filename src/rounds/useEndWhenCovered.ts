import { useContext, useEffect } from 'react';
import { delayed } from '../state/waits';
import { appNavigator } from '../ui/navigation/Navigator';
import { PageKey, useOnTop } from '../ui/navigation/pageHooks';

/** Milliseconds until the page above has covered this one, also on a slow phone that has to build it first. */
const coverTime = 1000;

/** Removes the calling page, whose turn is over, when the next turn has opened above it. */
export function useEndWhenCovered(): void {
  const page = useContext(PageKey);
  const isOnTop = useOnTop();
  useEffect(() => {
    if (!isOnTop && page !== undefined) return delayed(coverTime, () => appNavigator.remove(page));
  }, [isOnTop, page]);
}
