import { useRef } from 'react';
import type { Observable } from 'rxjs';
import { useBloc } from '../state/useBloc';

type Loading = { readonly type: 'loading' };

/** What a round's screen shows: how it ended stays in view while the next one is loading. */
export function useRoundState<State extends { readonly type: string }>(round: {
  readonly state: State;
  readonly changes: Observable<State>;
}) {
  const state = useBloc(round);
  const shown = useRef(state);
  if (state.type !== 'loading') shown.current = state;
  return { state: shown.current as Exclude<State, Loading>, isLoading: state.type === 'loading' };
}
