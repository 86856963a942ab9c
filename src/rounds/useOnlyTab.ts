import { useContext, useEffect, useEffectEvent } from 'react';
import { goHome } from '../services/home/homeNavigation';
import type { Release } from '../state/Disposer';
import { appNavigator } from '../ui/navigation/Navigator';
import { PageKey } from '../ui/navigation/pageHooks';
import { showToast } from '../ui/overlays/toasts';

/** Saves an unfinished turn on the phone. Only one tab may do so at a time. */
interface HeldDraft {
  hold(onLost: () => void): Release;
}

/**
 * Lets only one tab play a turn, or both would save and send it. When another tab opens it, this one goes home, unless
 * the turn is over here.
 */
export function useOnlyTab(
  draft: HeldDraft | undefined,
  what: 'drawing' | 'guess',
  isOpen: () => boolean,
): void {
  const page = useContext(PageKey);
  const isStillOpen = useEffectEvent(isOpen);
  useEffect(() => {
    let isPlayed = true;
    const release = draft?.hold(() => {
      // A turn that has just been closed gives way to the next one in this tab.
      const isShown = isPlayed && appNavigator.stack.value.some(({ key }) => key === page);
      if (!isShown || !isStillOpen()) return;
      goHome();
      showToast(`Your ${what} goes on in another tab.`, { isNews: true });
    });
    return () => {
      isPlayed = false;
      release?.();
    };
  }, [draft, what, page]);
}
