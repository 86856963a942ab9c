import { useEffect, useEffectEvent } from 'react';
import { filter, fromEvent, merge, skip } from 'rxjs';
import { Backend } from '../../registry/contracts/Backend';
import { service } from '../../registry/services';

/** Calls `onReconnected` whenever the network or the backend can be reached again while `isWaiting`. */
export function useReconnected(isWaiting: boolean, onReconnected: () => unknown): void {
  const goOn = useEffectEvent(onReconnected);
  useEffect(() => {
    if (!isWaiting) return;
    const { connected } = service(Backend).presence;
    // The backend's connection may outlive a short gap in which files could not be loaded.
    const returns = merge(fromEvent(window, 'online'), connected.pipe(skip(1), filter(Boolean)));
    const returning = returns.subscribe(() => void goOn());
    return () => returning.unsubscribe();
  }, [isWaiting]);
}
