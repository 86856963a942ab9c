import { useUnfinishedTurn } from '../../../services/turns/unfinishedTurn';
import { useBloc } from '../../../state/useBloc';
import { BusyOverlay } from '../../../ui/loading/BusyOverlay';
import type { CanvasTurn } from './CanvasTurn';

/** Covers the page while a canvas is being claimed or released. */
export function CanvasTurnOverlay({ turn }: { readonly turn: CanvasTurn }) {
  const state = useBloc(turn, ({ type }) => type);
  // Whatever opens while the canvas is being released replaces this turn without a question.
  useUnfinishedTurn(undefined, state !== 'leaving');
  if (state === 'leaving') return <BusyOverlay text="Leaving the canvas.." />;
  return state === 'claiming' ? <BusyOverlay text="Taking the canvas.." /> : null;
}
