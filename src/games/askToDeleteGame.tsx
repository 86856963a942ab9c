import type { GameModel } from '../data/games/GameModel';
import { askAboutPlayer } from '../profile/askAboutPlayer';
import { TrackingEvent } from '../records/tracking';
import { AppAnalytics } from '../registry/contracts/AppAnalytics';
import { GamesService } from '../registry/contracts/GamesService';
import { service } from '../registry/services';
import { gameProperties } from '../services/games/gameProperties';
import { discardDrawing } from '../services/turns/unsentDrawing';
import { showToast } from '../ui/overlays/toasts';

export const deletion = {
  title: 'Delete?',
  message: 'Are you sure? You will lose all drawings and streak with this player.',
  isHarmful: true,
};

/** Asks for a confirmation, then ends a game for both players. */
export async function askToDeleteGame(game: GameModel): Promise<void> {
  if (await askAboutPlayer(game.opponentId, deletion)) await deleteGame(game);
}

export async function deleteGame(game: GameModel): Promise<void> {
  service(AppAnalytics).logEvent(TrackingEvent.deleteGame, gameProperties(game));
  discardDrawing(game);
  if (!(await service(GamesService).deleteGame(game))) showToast('The game could not be deleted.');
}
