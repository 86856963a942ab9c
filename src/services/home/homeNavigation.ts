import { appNavigator } from '../../ui/navigation/Navigator';

declare module '../../ui/navigation/Navigator' {
  interface Routes {
    /** `returning`: the player comes back from a game. */
    '/home': [tab: HomeTab, returning: boolean];
    homeAfterFtueSkip: [tab: HomeTab];
  }
}

/** The places of the home screen's tabs. */
export const HomeTab = { games: 0, groups: 1, events: 2, shop: 3, profile: 4 } as const;
export type HomeTab = (typeof HomeTab)[keyof typeof HomeTab];

/** Who has just skipped the practice game is at home under another name. */
export const isHome = (page?: string): boolean => page === '/home' || page === 'homeAfterFtueSkip';

export function goHome(tab: HomeTab = HomeTab.games, returning = false): void {
  void appNavigator.replaceAll('/home', [tab, returning]);
}
