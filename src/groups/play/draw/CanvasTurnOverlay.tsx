import { useBloc } from '../../../state/useBloc';
import { BusyOverlay } from '../../../ui/loading/BusyOverlay';
import type { CanvasTurn } from './CanvasTurn';

/** Covers the page while the canvas is being taken or given back. */
export function CanvasTurnOverlay({ turn }: { readonly turn: CanvasTurn }) {
  const state = useBloc(turn, ({ type }) => type);
  if (state === 'leaving') return <BusyOverlay text="Leaving the canvas.." />;
  return state === 'claiming' ? <BusyOverlay text="Taking the canvas.." /> : null;
}
