import { useCallback, useContext, useRef, useSyncExternalStore } from 'react';
import type { Observable } from 'rxjs';
import { CurrentRenderGate } from './RenderGate';

interface Holder<State> {
  readonly state: State;
  readonly changes: Observable<State>;
}

/** Renders again only when the selected value changes. */
export function useBloc<State>(holder: Holder<State>): State;
export function useBloc<State, Selected>(holder: Holder<State>, select: (state: State) => Selected): Selected;
export function useBloc<State, Selected>(holder: Holder<State>, select?: (state: State) => Selected) {
  const selector = useRef(select);
  selector.current = select;
  const read = () => (selector.current ? selector.current(holder.state) : holder.state);
  return useSyncExternalStore(useSubscribe(holder.changes), read, read);
}

/** Returns the latest value of a stream, or `initial` until the first one arrives. */
export function useStream<Value>(stream: Observable<Value>, initial: Value): Value {
  const latest = useRef({ stream, value: initial });
  // A new stream may belong to another player, whose view must not show the old value.
  if (latest.current.stream !== stream) latest.current = { stream, value: initial };
  const keep = useCallback(
    (value: Value) => {
      latest.current = { stream, value };
    },
    [stream],
  );
  const read = () => latest.current.value;
  return useSyncExternalStore(useSubscribe(stream, keep), read, read);
}

/** Renders after each value. A covered page renders only when it is seen again. */
function useSubscribe<Value>(stream: Observable<Value>, onValue?: (value: Value) => void) {
  const gate = useContext(CurrentRenderGate);
  return useCallback(
    (render: () => void) => {
      const subscription = stream.subscribe({
        next: (value) => {
          onValue?.(value);
          if (gate) gate.pass(render);
          else render();
        },
        // The last value stays on the screen.
        error: (error) => console.error('A stream on the screen has failed', error),
      });
      return () => {
        subscription.unsubscribe();
        gate?.forget(render);
      };
    },
    [stream, onValue, gate],
  );
}
