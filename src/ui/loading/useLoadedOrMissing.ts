import { useEffect, useEffectEvent, useState } from 'react';
import { isNetworkFailure } from '../../backend/BackendError';
import { tryUntilDone } from '../../state/tryUntilDone';

/**
 * Like `useLoaded`, for what may be out of reach: returns 'missing' as long as it can't be loaded, and keeps trying if
 * that is for want of a connection.
 */
export function useLoadedOrMissing<Value>(
  load: () => Promise<Value>,
  key: string,
): Value | 'missing' | undefined {
  const [found, setFound] = useState<{ readonly key: string; readonly value: Value | 'missing' }>();
  const loadLatest = useEffectEvent(load);
  useEffect(() => {
    let isHere = true;
    const show = (value: Value | 'missing') => isHere && setFound({ key, value });
    const attempt = async () => {
      try {
        show(await loadLatest());
      } catch (error) {
        show('missing');
        throw error;
      }
    };
    tryUntilDone(attempt, () => isHere, isNetworkFailure).catch((error) =>
      console.error(`${key} cannot be shown`, error),
    );
    return () => {
      isHere = false;
    };
  }, [key]);
  return found?.key === key ? found.value : undefined;
}
