import { useEffect } from 'react';
import { watchLifecycle } from '../device/Lifecycle';
import type { DrawRoundView } from '../drawing/DrawRound';
import { goHome } from '../services/home/homeNavigation';
import { showToast } from '../ui/overlays/toasts';

/**
 * Saves the drawing when the page is closed or goes to the background. If the phone has no storage left, the browser
 * asks before it closes the page.
 */
export function useDraft(round: DrawRoundView): void {
  useEffect(() => {
    const keep = (event: BeforeUnloadEvent) => {
      if (!round.saveDraft()) event.preventDefault();
    };
    window.addEventListener('beforeunload', keep);
    // A phone may close a page in the background without any further event.
    const unwatch = watchLifecycle((state) => state === 'paused' && round.saveDraft());
    // With the drawing open in two tabs it would be sent twice.
    const release = round.draft?.hold(() => {
      if (!round.isOpen) return;
      goHome();
      showToast('Your drawing goes on in another tab.');
    });
    return () => {
      window.removeEventListener('beforeunload', keep);
      unwatch();
      release?.();
    };
  }, [round]);
}
