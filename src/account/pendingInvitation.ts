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

/** A newcomer's invitation waits until the first game is over or skipped, also when the game is closed meanwhile. */
export function savePendingInvitation(link: URL): void {
  if (link.pathname === '/invite') void service(PreferenceStore).setStringPreference(key, link.href);
}

/** The invitation that has waited, once. */
export function takePendingInvitation(): URL | undefined {
  const preferences = service(PreferenceStore);
  const link = preferences.readPreferenceString(key);
  if (!link) return undefined;
  void preferences.removePreference(key);
  return readLink(link);
}

/** Brings a newcomer who is home now together with whoever sent the invitation. */
export async function followPendingInvitation(link: URL): Promise<void> {
  const invitation = await readInvitation(link, service(OwnPlayer), service(Players));
  // Who has gone on already is asked first.
  if (invitation !== 'broken' && invitation?.kind === 'gameInvite' && !isHome(appNavigator.top?.name)) {
    await showPlayerCard(invitation.player.user.id, 'friends');
  } else if (invitation) openInvitation(invitation);
}
