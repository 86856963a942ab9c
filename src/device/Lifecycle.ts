import { App } from '@capacitor/app';
import { Observable } from 'rxjs';
import type { Release } from '../state/Disposer';

export type LifecycleState = 'resumed' | 'paused';

/** Tells when the app goes to the background and when it comes back. */
export function watchLifecycle(onChange: (state: LifecycleState) => void): Release {
  const handle = App.addListener('appStateChange', ({ isActive }) =>
    onChange(isActive ? 'resumed' : 'paused'),
  );
  return () => void handle.then((listener) => listener.remove());
}

/** Each time that the app comes back. */
export const whenResumed = (): Observable<void> =>
  new Observable((observer) => watchLifecycle((state) => state === 'resumed' && observer.next()));
