import { useRef } from 'react';
import { useBloc } from '../state/useBloc';
import type { TurnBloc, TurnEndState } from './TurnBloc';

type Loading = Extract<TurnEndState, { type: 'loading' }>;

/** What a turn's screen shows: how it ended stays in view while the next one is loading. */
export function useTurnState<Event extends { type: string }, State extends { type: string }>(
  bloc: TurnBloc<Event, State>,
) {
  const state = useBloc(bloc);
  const shown = useRef(state);
  if (state.type !== 'loading') shown.current = state;
  return {
    state: shown.current as Exclude<State | TurnEndState, Loading>,
    isLoading: state.type === 'loading',
  };
}
