import { firstValueFrom } from 'rxjs';
import type { GameModel } from '../../data/games/GameModel';
import type { GameDrawing } from '../../records/DrawingData';
import type { GameType } from '../../records/GameData';
import type { GuessRecord } from '../../records/GuessRecord';
import type { PlayerRecord } from '../../records/PlayerRecord';
import { TrackingEvent } from '../../records/tracking';
import type { Word } from '../../records/Word';
import { AppAnalytics } from '../../registry/contracts/AppAnalytics';
import { PlayerFriends } from '../../registry/contracts/PlayerFriends';
import { service } from '../../registry/services';
import { inTime } from '../../state/waits';
import { appNavigator } from '../../ui/navigation/Navigator';
import { replaceAboveHome } from '../home/homeNavigation';
import { enterTurn } from '../turns/unfinishedTurn';
import { gameProperties } from './gameProperties';

declare module '../../ui/navigation/Navigator' {
  interface Routes {
    '/searchPlayer': [];
    '/createGame': [opponent: PlayerRecord, source: GameType];
    '/loadGame': [game: GameModel];
    '/randomMatch': [];
    /** Shown while it is the opponent's turn, with the chat. */
    '/waitPage': [game: GameModel];
    '/wordSelection': [game: GameModel, isRandomMatch: boolean, isNewGame: boolean];
    '/draw': [game: GameModel, word: Word, isRandomMatch: boolean, isNewGame: boolean];
    '/guess': [game: GameModel, drawing: GameDrawing];
    '/playback': [game: GameModel, drawing: GameDrawing, record: GuessRecord];
    '/gameChat': [game: GameModel];
  }
}

/** Milliseconds that a tap waits for a slow list of friends. */
const friendsTimeout = 200;

/** Opens a game on the screen of its current step. */
export function openGame(game: GameModel): void {
  if (appNavigator.isOnTop('/loadGame') || appNavigator.isOnTop('/waitPage')) return;
  void enterTurn(game.opponentId, () => showGame(game));
}

function showGame(game: GameModel): void {
  if (game.myCanvasState === 'wait' || game.myCanvasState === 'unknown') {
    // Only the opponent's Spotlight, which has a PLAY button, opens right above that page.
    const isAboveIt = appNavigator.names.slice(-2).join() === '/waitPage,/spotLight';
    if (isAboveIt) appNavigator.pop();
    else void appNavigator.push('/waitPage', [game]);
    return;
  }
  service(AppAnalytics).logEvent(TrackingEvent.openGame, gameProperties(game));
  void appNavigator.push('/loadGame', [game]);
}

export function openGameChat(game: GameModel): void {
  if (!appNavigator.isOnTop('/gameChat')) void appNavigator.push('/gameChat', [game]);
}

function logNewGameStart(source: GameType): void {
  service(AppAnalytics).logEvent(TrackingEvent.newGameStart, { game_type: source });
}

/** Starts a game with this player, or opens the existing one. Replaces the top page, unless that is home. */
export function openCreateGame(opponent: PlayerRecord, source: GameType): void {
  if (appNavigator.isOnTop('/createGame')) return;
  void enterTurn(opponent.user.id, () => {
    logNewGameStart(source);
    replaceAboveHome('/createGame', [opponent, source]);
  });
}

/** Starts a game with this player, which counts as a game between friends if the player is on the friends list. */
export async function startGameWithPlayer(opponent: PlayerRecord, stranger: GameType): Promise<void> {
  const isHere = appNavigator.noteTop();
  const friends = await inTime(friendsTimeout, firstValueFrom(service(PlayerFriends).facebookFriendPlayers));
  if (!isHere()) return;
  const isFriend = friends?.some(({ user }) => user.id === opponent.user.id);
  openCreateGame(opponent, isFriend ? 'friends' : stranger);
}

export function openRandomMatch(): void {
  if (appNavigator.isOnTop('/randomMatch')) return;
  void enterTurn('', () => {
    logNewGameStart('random');
    void appNavigator.push('/randomMatch', []);
  });
}
