import type { EventEntry } from '../records/events/EventRecord';
import { goHome, HomeTab } from '../services/home/homeNavigation';
import { appNavigator } from '../ui/navigation/Navigator';

declare module '../ui/navigation/Navigator' {
  interface Routes {
    '/events': [];
    '/guessRushEvent': [entry: EventEntry];
  }
}

export function openEvent(entry: EventEntry): void {
  if (!appNavigator.isOnTop('/guessRushEvent')) void appNavigator.push('/guessRushEvent', [entry]);
}

/** Returns to the list of events. */
export function leaveEvent(): void {
  goHome(HomeTab.events);
}
