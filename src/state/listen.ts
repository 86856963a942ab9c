import type { Release } from './Disposer';

type EventsOf<Target> = Target extends Window
  ? WindowEventMap
  : Target extends Document
    ? DocumentEventMap
    : HTMLElementEventMap;

type Listeners<Events> = { readonly [Type in keyof Events]?: (event: Events[Type]) => unknown };

/** Adds a listener for each of the named events. Returns a function that removes them all. */
export function listen<Target extends Window | Document | HTMLElement>(
  target: Target,
  listeners: Listeners<EventsOf<Target>>,
  options?: AddEventListenerOptions,
): Release {
  const removal = new AbortController();
  for (const [type, listener] of Object.entries(listeners)) {
    target.addEventListener(type, listener as EventListener, { ...options, signal: removal.signal });
  }
  return () => removal.abort();
}
