import { showPlayerCard } from '../profile/StartGameCard';
import { OwnPlayer } from '../registry/contracts/OwnPlayer';
import { Players } from '../registry/contracts/Players';
import { service } from '../registry/services';
import { isHome } from '../services/home/homeNavigation';
import { appNavigator } from '../ui/navigation/Navigator';
import { openInvitation } from './openOutcome';
import { readInvitation } from './readInvitation';

/** Opens the saved invitation after the practice game. */
export async function followPendingInvitation(link: URL): Promise<void> {
  const invitation = await readInvitation(link, service(OwnPlayer), service(Players));
  // If the player has already left home, only show the card of the inviting player and don't start the game at once.
  if (invitation !== 'broken' && invitation?.kind === 'gameInvite' && !isHome(appNavigator.top?.name)) {
    await showPlayerCard(invitation.player.user.id, 'friends');
  } else if (invitation) openInvitation(invitation);
}
