import type { GameModel } from '../data/games/GameModel';
import { PlayerPhoto } from '../profile/PlayerPhoto';
import { TrackingEvent } from '../records/tracking';
import { AppAnalytics } from '../registry/contracts/AppAnalytics';
import { GamesService } from '../registry/contracts/GamesService';
import { service } from '../registry/services';
import { gameProperties } from '../services/games/gameProperties';
import { AppPopup } from '../ui/overlays/AppPopup';
import { showPopup } from '../ui/overlays/showPopup';
import { showToast } from '../ui/overlays/toasts';

/** Asks for a confirmation, then ends a game for both players. */
export function askToDeleteGame(game: GameModel): void {
  showPopup(
    <AppPopup
      topView={<PlayerPhoto playerId={game.opponentId} size={72} />}
      title="Delete?"
      message="Are you sure? You will lose all drawings and streak with this player."
      buttonLabel="Yes"
      onButton={() => deleteGame(game)}
      secondaryLabel="No"
      isHarmful
      height={280}
    />,
  );
}

export async function deleteGame(game: GameModel): Promise<void> {
  service(AppAnalytics).logEvent(TrackingEvent.deleteGame, gameProperties(game));
  if (!(await service(GamesService).deleteGame(game))) showToast('The game could not be deleted.');
}
