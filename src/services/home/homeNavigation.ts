import { Subject } from 'rxjs';
import { TrackingEvent } from '../../records/tracking';
import { AppAnalytics } from '../../registry/contracts/AppAnalytics';
import { service } from '../../registry/services';
import { appNavigator, type RouteName, type Routes } from '../../ui/navigation/Navigator';

declare module '../../ui/navigation/Navigator' {
  interface Routes {
    /** `returning` is true if the player comes back from a game. */
    '/home': [tab: HomeTab, returning: boolean];
    homeAfterFtueSkip: [tab: HomeTab];
  }
}

/** Positions of the home screen's tabs. */
export const HomeTab = { games: 0, groups: 1, events: 2, shop: 3, profile: 4 } as const;
export type HomeTab = (typeof HomeTab)[keyof typeof HomeTab];

/** Home has another name for players who have just skipped the practice game. */
export const isHome = (page?: string): boolean => page === '/home' || page === 'homeAfterFtueSkip';

/** Replaces the top page, unless that is home, so that the player can always go back there. */
export function replaceAboveHome<Name extends RouteName>(name: Name, args: Routes[Name]): void {
  if (isHome(appNavigator.top?.name)) void appNavigator.push(name, args);
  else void appNavigator.replace(name, args);
}

/** Closes all pages above home, to open another one there. */
export const closeAboveHome = (): void => appNavigator.popUntil(({ name }) => isHome(name));

export function goHome(tab: HomeTab = HomeTab.games, returning = false): void {
  void appNavigator.replaceAll('/home', [tab, returning]);
}

/** Leads home from a page of a game. */
export const goHomeFromGame = (): void => goHome(HomeTab.games, true);

/** Emits when the player returns to a home that has stayed open. True if they come back from a game. */
export const homeReturns = new Subject<boolean>();

/** Returns to home as the player left it. Opens it on this tab if it isn't below. */
export function returnHome(tab: HomeTab, returning = false): void {
  if (isHome(appNavigator.top?.name)) return;
  if (!appNavigator.names.some(isHome)) {
    goHome(tab, returning);
    return;
  }
  closeAboveHome();
  service(AppAnalytics).logEvent(TrackingEvent.homeScreen);
  homeReturns.next(returning);
}
