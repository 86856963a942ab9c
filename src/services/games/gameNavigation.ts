import type { GameModel } from '../../data/games/GameModel';
import type { GameType } from '../../records/GameData';
import type { PlayerRecord } from '../../records/PlayerRecord';
import { TrackingEvent } from '../../records/tracking';
import { AppAnalytics } from '../../registry/contracts/AppAnalytics';
import { service } from '../../registry/services';
import { appNavigator } from '../../ui/navigation/Navigator';

declare module '../../ui/navigation/Navigator' {
  interface Routes {
    /** `returning`: the player comes back from a game. */
    '/home': [tab: HomeTab, returning: boolean];
    homeAfterFtueSkip: [tab: HomeTab];
    '/searchPlayer': [];
    '/createGame': [opponent: PlayerRecord, source: GameType];
    '/loadGame': [game: GameModel];
    '/randomMatch': [];
    /** Whose turn it isn't waits here. */
    '/waitPage': [game: GameModel];
  }
}

/** The places of the home screen's tabs. */
export const HomeTab = { games: 0, groups: 1, events: 2, shop: 3, profile: 4 } as const;
export type HomeTab = (typeof HomeTab)[keyof typeof HomeTab];

export function goHome(tab: HomeTab = HomeTab.games, returning = false): void {
  void appNavigator.replaceAll('/home', [tab, returning]);
}

/** What analytics say of a game. */
export const gameProperties = ({ game }: GameModel) => ({
  game_id: game?.id ?? '',
  game_type: game?.type ?? 'unknown',
  streak: game?.streak ?? 0,
  max_streak: game?.maxStreak ?? 0,
});

/** Opens a game at the player's next screen. */
export function openGame(game: GameModel): void {
  if (appNavigator.isOnTop('/loadGame') || appNavigator.isOnTop('/waitPage')) return;
  if (game.myCanvasState === 'wait' || game.myCanvasState === 'unknown') {
    void appNavigator.push('/waitPage', [game]);
    return;
  }
  service(AppAnalytics).logEvent(TrackingEvent.openGame, gameProperties(game));
  void appNavigator.push('/loadGame', [game]);
}

function logNewGameStart(source: GameType): void {
  service(AppAnalytics).logEvent(TrackingEvent.newGameStart, { game_type: source });
}

/** Starts a game with this player, or goes on with the one that there is, in place of the page on top. */
export function openCreateGame(opponent: PlayerRecord, source: GameType): void {
  if (appNavigator.isOnTop('/createGame')) return;
  logNewGameStart(source);
  const args: [PlayerRecord, GameType] = [opponent, source];
  // Home stays below: a game can be left without starting anew.
  if (appNavigator.isOnTop('/home')) void appNavigator.push('/createGame', args);
  else void appNavigator.replace('/createGame', args);
}

export function openRandomMatch(): void {
  if (appNavigator.isOnTop('/randomMatch')) return;
  logNewGameStart('random');
  void appNavigator.push('/randomMatch', []);
}
