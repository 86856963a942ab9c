import { useEffect } from 'react';
import type { DrawRoundView } from '../drawing/DrawRound';
import { isDrawingOpen } from './askToQuitDrawing';

/** Who reloads the page, or closes it, would lose the drawing too: the browser asks first, in its own words. */
export function useReloadQuestion(round: DrawRoundView): void {
  useEffect(() => {
    const ask = (event: BeforeUnloadEvent) => {
      if (isDrawingOpen(round) && round.controller.hasDrawingStrokes) event.preventDefault();
    };
    window.addEventListener('beforeunload', ask);
    return () => window.removeEventListener('beforeunload', ask);
  }, [round]);
}
