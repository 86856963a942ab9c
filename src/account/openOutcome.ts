import type { GameModel } from '../data/games/GameModel';
import type { LoadingStageUpdate, StartInvitation } from '../registry/contracts/AppLoadingService';
import { GamesService } from '../registry/contracts/GamesService';
import { GroupLinks } from '../registry/contracts/GroupLinks';
import { InAppNotificationService } from '../registry/contracts/InAppNotificationService';
import { Players } from '../registry/contracts/Players';
import { service } from '../registry/services';
import { openFtue } from '../services/account/accountNavigation';
import { openCreateGame, openGame } from '../services/games/gameNavigation';
import { goHome } from '../services/home/homeNavigation';
import { inTime } from '../state/waits';
import { appNavigator } from '../ui/navigation/Navigator';
import { showToast } from '../ui/overlays/toasts';
import { showAccountSuspendedPopup, showBlockedPopup, showUpdatePopup } from './startPopups';

/** Opens the page or popup that belongs to the result of loading. */
export async function openOutcome(update: LoadingStageUpdate): Promise<void> {
  switch (update.stage) {
    case 'forceUpdate':
      service(InAppNotificationService).bannerEvents.complete();
      return showUpdatePopup();
    case 'banned':
      return showBlockedPopup();
    case 'suspended':
      return showAccountSuspendedPopup();
    case 'createProfileFailed':
      return void appNavigator.replaceAll('/createPlayer', []);
    case 'ftue':
      return openFtue();
    case 'home':
      return openHome(update);
  }
}

/**
 * If the game of a notification takes longer than this, only home opens. On a slow connection, the list of all games comes
 * first.
 */
const gameTimeout = 10_000;
/** The versus screen may open without the opponent's name and photo. */
const opponentTimeout = 2000;

/** Opens home first, so that Back leads there from whatever an invitation or notification opens. */
async function openHome({ invitation, pushOpenedGame }: LoadingStageUpdate): Promise<void> {
  const game = pushOpenedGame && (await inTime(gameTimeout, findGame(pushOpenedGame.gameId)));
  goHome();
  if (invitation) openInvitation(invitation);
  else if (game) openGame(game);
}

async function findGame(id: string): Promise<GameModel | undefined> {
  const game = await service(GamesService).cachedGame(id);
  if (game) await inTime(opponentTimeout, service(Players).fetchPlayer(game.opponentId));
  return game;
}

/** Opens the invitation of a link on top of home. */
export function openInvitation(invitation: StartInvitation): void {
  if (invitation === 'broken') showToast('This invitation is no longer valid');
  else if (invitation.kind === 'gameInvite') openCreateGame(invitation.player, 'friends');
  else service(GroupLinks).openFromLink(invitation.groupId);
}
