import { useRef } from 'react';
import type { Observable } from 'rxjs';
import { useBloc } from '../state/useBloc';

type Loading = { readonly type: 'loading' };

/** Returns the state that a round's screen shows. While the next screen is loading, that is still the result. */
export function useRoundState<State extends { readonly type: string }>(round: {
  readonly state: State;
  readonly changes: Observable<State>;
}) {
  const state = useBloc(round);
  const shown = useRef(state);
  if (state.type !== 'loading') shown.current = state;
  return { state: shown.current as Exclude<State, Loading>, isLoading: state.type === 'loading' };
}
