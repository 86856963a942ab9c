import type { GameModel } from '../../data/games/GameModel';
import { askAboutPlayer } from '../../profile/askAboutPlayer';
import { PlayerPhoto } from '../../profile/PlayerPhoto';
import { TrackingEvent } from '../../records/tracking';
import { AppAnalytics } from '../../registry/contracts/AppAnalytics';
import { GamesService } from '../../registry/contracts/GamesService';
import { SupportService } from '../../registry/contracts/SupportService';
import { service } from '../../registry/services';
import { gameProperties } from '../../services/games/gameProperties';
import { goHome, isHome } from '../../services/home/homeNavigation';
import { discardDrawing } from '../../services/turns/unsentDrawing';
import { useBloc } from '../../state/useBloc';
import { appNavigator } from '../../ui/navigation/Navigator';
import { SettingsAction, SettingsSheet, SettingsSwitch } from '../../ui/overlays/SettingsSheet';
import { showSheet } from '../../ui/overlays/showSheet';
import { showToast } from '../../ui/overlays/toasts';
import { useClose } from '../../ui/overlays/useClose';
import { isolateName } from '../../ui/text';
import { deleteGame, deletion } from '../askToDeleteGame';

/** Settings of a game and its opponent. `onClose` is called unless the player has deleted, blocked or reported. */
export function showGameSettingsSheet(game: GameModel, onClose?: () => void): void {
  const sheet = showSheet(<GameSettings game={game} />);
  void sheet.closed.then((isLeft) => isLeft || onClose?.());
}

function GameSettings({ game }: { readonly game: GameModel }) {
  const opponentName = useBloc(game, () => isolateName(game.opponentName));
  const isAllowed = useBloc(game, () => game.isGameChatAllowed);
  const close = useClose();
  const askTo = async (act: (game: GameModel) => Promise<void>, title: string, message: string) => {
    if (!(await askAboutPlayer(game.opponentId, { title, message, isHarmful: true }))) return;
    // Leads home at once, since the player need not wait for the request.
    void act(game);
    close(true);
    if (!isHome(appNavigator.top?.name)) goHome();
  };
  return (
    <SettingsSheet
      face={<PlayerPhoto playerId={game.opponentId} size={76} />}
      subtitle={`Your game with ${opponentName}`}
    >
      <SettingsSwitch
        icon="icons/set_chat"
        title="Chat"
        text="Allow chat messages with player"
        isOn={isAllowed}
        onChange={(allowed) => allowChat(game, allowed)}
      />
      <SettingsAction
        icon="icons/set_block"
        title="Block"
        text="Delete game and block this player"
        onTap={() =>
          askTo(
            blockPlayer,
            `Block ${opponentName}?`,
            'This action will delete your game and restrict any future game requests from this player',
          )
        }
      />
      <SettingsAction
        icon="icons/set_report"
        title="Report"
        text="Block and report player to customer support"
        onTap={() =>
          askTo(
            reportPlayer,
            `Report ${opponentName}?`,
            'This action will delete your game, restrict any future game requests and report this player to customer support for further action',
          )
        }
      />
      <SettingsAction
        icon="icons/set_delete"
        title="Delete"
        text="The game will be permanently deleted"
        isFinal
        onTap={() => askTo(deleteGame, deletion.title, deletion.message)}
      />
    </SettingsSheet>
  );
}

/** The switch shows the game's state, which changes at once and reverts if the request fails. */
async function allowChat(game: GameModel, allowed: boolean): Promise<void> {
  if (!(await service(GamesService).setGameChatAllowed(game, allowed))) {
    showToast('The chat setting could not be saved.');
  }
}

async function blockPlayer(game: GameModel): Promise<void> {
  const blocking = service(GamesService).blockPlayer(game);
  discardDrawing(game);
  service(AppAnalytics).logEvent(TrackingEvent.blockGame, gameProperties(game));
  if (!(await blocking)) showToast('The player could not be blocked. Please try again.');
}

/** Sends both requests at once, so that neither depends on the other or on the game staying open. */
async function reportPlayer(game: GameModel): Promise<void> {
  const { id: gameId, opponentId } = game;
  const filing = service(SupportService).saveSupportIncident('reportPlayer', { gameId, opponentId });
  service(AppAnalytics).logEvent(TrackingEvent.reportGame, gameProperties(game));
  const blocking = blockPlayer(game);
  if (await filing) showToast('Your report was sent.', { isDone: true });
  else showToast('The report could not be sent. Please write to support.');
  await blocking;
}
