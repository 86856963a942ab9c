import { App } from '@capacitor/app';
import type { Release } from '../state/Disposer';

export type LifecycleState = 'resumed' | 'paused';

/** Tells when the app goes to the background and when it comes back. */
export function watchLifecycle(onChange: (state: LifecycleState) => void): Release {
  const handle = App.addListener('appStateChange', ({ isActive }) =>
    onChange(isActive ? 'resumed' : 'paused'),
  );
  return () => void handle.then((listener) => listener.remove());
}
