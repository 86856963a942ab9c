import { useEffect } from 'react';
import { watchLifecycle } from '../device/Lifecycle';
import type { DrawRoundView } from '../drawing/DrawRound';
import { takeTabLock } from '../state/tabLocks';

/** Lets the drawing outlive the page. Only where the phone has no room for it the browser asks, in its own words. */
export function useDraft(round: DrawRoundView): void {
  useEffect(() => {
    const keep = (event: BeforeUnloadEvent) => {
      if (!round.keepDraft()) event.preventDefault();
    };
    window.addEventListener('beforeunload', keep);
    // From then on a phone may drop the page without a word.
    const unwatch = watchLifecycle((state) => state === 'paused' && round.keepDraft());
    const lock = round.draft && takeTabLock(round.draft.key);
    return () => {
      window.removeEventListener('beforeunload', keep);
      unwatch();
      void lock?.then((release) => release?.());
    };
  }, [round]);
}
