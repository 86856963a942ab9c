import { askAboutPlayer } from '../profile/askAboutPlayer';
import { GamesService } from '../registry/contracts/GamesService';
import { Players } from '../registry/contracts/Players';
import { service } from '../registry/services';
import { openCreateGame } from '../services/games/gameNavigation';
import { appNavigator } from '../ui/navigation/Navigator';

/** Starts or opens the game with a friend. Asks first if that game is archived. */
export async function onFriendTileTap(friendId: string): Promise<void> {
  const isHere = appNavigator.noteTop();
  const friend = await service(Players).fetchPlayer(friendId);
  if (!isHere()) return;
  const start = () => openCreateGame(friend, 'friends');
  if (!service(GamesService).findGame(friendId)?.isGameArchivedByMe) return start();
  const question = {
    title: 'Unarchive?',
    message: 'Do you want to unarchive the game with this player.',
  };
  if (await askAboutPlayer(friendId, question)) start();
}
