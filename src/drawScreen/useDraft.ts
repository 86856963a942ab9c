import { useEffect } from 'react';
import { watchLifecycle } from '../device/Lifecycle';
import type { DrawRoundView } from '../drawing/DrawRound';
import { goHome } from '../services/home/homeNavigation';
import { showToast } from '../ui/overlays/toasts';

/** Lets the drawing outlive the page. Only where the phone has no room for it the browser asks, in its own words. */
export function useDraft(round: DrawRoundView): void {
  useEffect(() => {
    const keep = (event: BeforeUnloadEvent) => {
      if (!round.keepDraft()) event.preventDefault();
    };
    window.addEventListener('beforeunload', keep);
    // From then on a phone may drop the page without a word.
    const unwatch = watchLifecycle((state) => state === 'paused' && round.keepDraft());
    // Two tabs would send the same drawing twice.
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
