import { useEffect } from 'react';
import { watchLifecycle } from '../device/Lifecycle';
import type { DrawRoundView } from '../drawing/DrawRound';
import { useOnlyTab } from '../rounds/useOnlyTab';
import { listen } from '../state/listen';

/**
 * Saves the drawing when the page is closed or goes to the background. If the phone has no storage left, the browser
 * asks before it closes the page.
 */
export function useDraft(round: DrawRoundView): void {
  useOnlyTab(round.draft, 'drawing', () => round.isOpen);
  useEffect(() => {
    const unlisten = listen(window, {
      beforeunload: (event) => round.saveDraft() || event.preventDefault(),
    });
    // A phone may close a page in the background without any further event.
    const unwatch = watchLifecycle((state) => state === 'paused' && round.saveDraft());
    return () => {
      unlisten();
      unwatch();
    };
  }, [round]);
}
