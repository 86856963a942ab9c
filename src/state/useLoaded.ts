import { useMemo } from 'react';
import { defer } from 'rxjs';
import { useStream } from './useBloc';

/**
 * Returns what `load` resolves to, or undefined until then. Loads again when `key` changes. A view that has been closed
 * or has another key by then ignores the result.
 */
export function useLoaded<Value>(load: () => Promise<Value>, key: unknown = ''): Value | undefined {
  // biome-ignore lint/correctness/useExhaustiveDependencies: the key says what is loaded
  const result = useMemo(() => defer(load), [key]);
  return useStream<Value | undefined>(result, undefined);
}
