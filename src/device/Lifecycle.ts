import { App } from '@capacitor/app';
import { Capacitor } from '@capacitor/core';
import { Observable } from 'rxjs';
import type { Release } from '../state/Disposer';

export type LifecycleState = 'resumed' | 'paused';

/** Calls `onChange` when the app goes to the background and when it returns. */
export function watchLifecycle(onChange: (state: LifecycleState) => void): Release {
  const handle = App.addListener('appStateChange', ({ isActive }) =>
    onChange(isActive ? 'resumed' : 'paused'),
  );
  return () => void handle.then((listener) => listener.remove());
}

/**
 * Like `watchLifecycle`, which on iPhones also takes a question of the system or the Control Center for the background.
 */
export function watchBackground(onChange: (state: LifecycleState) => void): Release {
  if (Capacitor.getPlatform() !== 'ios') return watchLifecycle(onChange);
  const handles = [
    App.addListener('pause', () => onChange('paused')),
    App.addListener('resume', () => onChange('resumed')),
  ];
  return () => {
    for (const handle of handles) void handle.then((listener) => listener.remove());
  };
}

/** Emits each time the app returns from the background. */
export const whenResumed = (): Observable<void> =>
  new Observable((observer) => watchLifecycle((state) => state === 'resumed' && observer.next()));
