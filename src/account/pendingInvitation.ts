import { readLink } from '../device/watchLinks';
import { PreferenceStore } from '../registry/contracts/PreferenceStore';
import { service } from '../registry/services';

const key = '_keyInvitation';

/**
 * Saves an invitation until the player is known, and a new player's until the practice game is over or skipped. Lasts
 * even if the game is closed before that.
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
