import { useCallback, useRef, useSyncExternalStore } from 'react';
import type { Observable } from 'rxjs';

interface Holder<State> {
  readonly state: State;
  readonly changes: Observable<State>;
}

/** Renders again only when the selected value changes. */
export function useBloc<State>(holder: Holder<State>): State;
export function useBloc<State, Selected>(holder: Holder<State>, select: (state: State) => Selected): Selected;
export function useBloc<State, Selected>(holder: Holder<State>, select?: (state: State) => Selected) {
  const subscribe = useCallback(
    (onChange: () => void) => {
      const subscription = holder.changes.subscribe(onChange);
      return () => subscription.unsubscribe();
    },
    [holder],
  );
  const selector = useRef(select);
  selector.current = select;
  const read = () => (selector.current ? selector.current(holder.state) : holder.state);
  return useSyncExternalStore(subscribe, read, read);
}

/** The latest value of a stream, `initial` until the first one arrives. */
export function useStream<Value>(stream: Observable<Value>, initial: Value): Value {
  const latest = useRef(initial);
  const subscribe = useCallback(
    (onChange: () => void) => {
      const subscription = stream.subscribe((value) => {
        latest.current = value;
        onChange();
      });
      return () => subscription.unsubscribe();
    },
    [stream],
  );
  return useSyncExternalStore(
    subscribe,
    () => latest.current,
    () => latest.current,
  );
}
