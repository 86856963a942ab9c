import { combineLatest, from, map, type Observable, of, startWith, switchMap } from 'rxjs';
import type { GameModel } from '../../data/games/GameModel';
import { isPlayerOnline, type PlayerRecord } from '../../records/PlayerRecord';
import { AuthSessionService } from '../../registry/contracts/AuthSessionService';
import { GamesService } from '../../registry/contracts/GamesService';
import { MatchmakingService } from '../../registry/contracts/MatchmakingService';
import { OpponentListService } from '../../registry/contracts/OpponentListService';
import { PlayerFriends } from '../../registry/contracts/PlayerFriends';
import { PlayerRestriction } from '../../registry/contracts/PlayerRestriction';
import { Players } from '../../registry/contracts/Players';
import { service } from '../../registry/services';
import { notificationPermission } from '../../services/notifications/notificationPermission';
import { settings } from '../../settings';
import { eventCards, groupCards } from './featureCards';
import type { HomeCard } from './HomeCard';
import type { HomeCardPiles } from './orderHomeCards';

/** Returns a stream of cards of one kind. Other cards don't wait for a source that hasn't emitted yet. */
export type CardSource = () => Observable<HomeCardPiles>;

const maxTurns = 4;
const maxChats = 2;
/**
 * Most opponents who are asked about for these, those of the latest moves. Of more than a hundred the phone would forget
 * the first ones meanwhile, and ask about all of them again after each move.
 */
const maxAsked = 50;

const ownGames = () =>
  service(GamesService).gameList.pipe(map((games) => games.filter((game) => !game.isGameArchivedByMe)));

const turns: CardSource = () =>
  ownGames().pipe(map((games) => ({ turn: games.flatMap(turnCard).slice(0, maxTurns) })));

function turnCard(game: GameModel): HomeCard[] {
  if (!game.isMyTurn) return [];
  if (game.myCanvasState === 'draw') return [{ kind: 'yourTurnDraw', game }];
  const isWaiting = game.myCanvasState === 'guess' || game.myCanvasState === 'playback';
  return isWaiting ? [{ kind: 'yourTurnGuess', game }] : [];
}

/** Suggests to chat with opponents who are online while it is their turn. */
const chats: CardSource = () =>
  ownGames().pipe(
    switchMap((games) => from(gamesToChatIn(games.filter((game) => !game.isMyTurn)))),
    map((games) => ({ chat: games.map((game) => ({ kind: 'chatWithPlayer', game })) })),
  );

async function gamesToChatIn(games: readonly GameModel[]): Promise<readonly GameModel[]> {
  const found: GameModel[] = [];
  for (const game of games.slice(0, maxAsked)) {
    if (found.length === maxChats) break;
    if (isPlayerOnline(await service(Players).fetchPlayer(game.opponentId))) found.push(game);
  }
  return found;
}

const randomMatch: CardSource = () =>
  combineLatest([service(MatchmakingService).openMatchList, service(PlayerRestriction).restrictions]).pipe(
    map(([matches, isRestricted]) => ({
      randomMatch: matches.length > 0 || isRestricted ? [] : [{ kind: 'randomMatch' }],
    })),
  );

/** Players who are online come first, and friends before others. */
const opponents: CardSource = () => {
  const friends = service(PlayerFriends).facebookFriendPlayers.pipe(startWith([]));
  return combineLatest([service(OpponentListService).recommendedPlayerList, friends]).pipe(
    map(([players, friends]) => {
      const friendIds = new Set(friends.map(({ user }) => user.id));
      const rank = (player: PlayerRecord) =>
        Number(!isPlayerOnline(player)) * 2 + Number(!friendIds.has(player.user.id));
      const kindOf = (player: PlayerRecord) =>
        isPlayerOnline(player) ? 'newOpponentOnline' : 'newOpponentOffline';
      return {
        opponent: [...players]
          .sort((one, other) => rank(one) - rank(other))
          .map((player) => ({ kind: kindOf(player), player })),
      };
    }),
  );
};

const facebook: CardSource = () =>
  service(AuthSessionService).facebookLinks.pipe(
    map((isLinked) => ({
      facebook: isLinked || !settings.signIn.facebook ? [] : [{ kind: 'signInWithFacebook' }],
    })),
  );

const notifications: CardSource = () =>
  notificationPermission().pipe(
    map((permission) => ({
      // No card where the phone or browser has no notifications.
      notifications:
        permission === 'undetermined' || permission === 'denied' ? [{ kind: 'turnOnNotification' }] : [],
    })),
  );

const invitations: CardSource = () => of({ invite: [{ kind: 'inviteFriend' }] });

/** To add a source of cards, write a `CardSource` and list it here. */
export const cardSources: readonly CardSource[] = [
  turns,
  chats,
  randomMatch,
  opponents,
  facebook,
  notifications,
  invitations,
  eventCards,
  groupCards,
];
