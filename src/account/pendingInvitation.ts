import { readLink } from '../device/launchLink';
import { showPlayerCard } from '../profile/StartGameCard';
import { OwnPlayer } from '../registry/contracts/OwnPlayer';
import { Players } from '../registry/contracts/Players';
import { PreferenceStore } from '../registry/contracts/PreferenceStore';
import { service } from '../registry/services';
import { isHome } from '../services/home/homeNavigation';
import { appNavigator } from '../ui/navigation/Navigator';
import { openInvitation } from './openOutcome';
import { readInvitation } from './readInvitation';

const key = '_keyInvitation';

/**
 * Saves a new player's invitation until the practice game is over or skipped, even if the game is closed before that.
 */
export function savePendingInvitation(link: URL): void {
  if (link.pathname === '/invite') void service(PreferenceStore).setStringPreference(key, link.href);
}

/** Returns the saved invitation and deletes it. */
export function takePendingInvitation(): URL | undefined {
  const preferences = service(PreferenceStore);
  const link = preferences.readPreferenceString(key);
  if (!link) return undefined;
  void preferences.removePreference(key);
  return readLink(link);
}

/** Opens the saved invitation after the practice game. */
export async function followPendingInvitation(link: URL): Promise<void> {
  const invitation = await readInvitation(link, service(OwnPlayer), service(Players));
  // If the player has already left home, only show the card of the inviting player and don't start the game at once.
  if (invitation !== 'broken' && invitation?.kind === 'gameInvite' && !isHome(appNavigator.top?.name)) {
    await showPlayerCard(invitation.player.user.id, 'friends');
  } else if (invitation) openInvitation(invitation);
}
