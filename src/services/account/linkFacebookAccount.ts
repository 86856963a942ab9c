import { combineLatest, filter, Subscription, take } from 'rxjs';
import type { AuthUser } from '../../records/AuthUser';
import { AuthSessionService } from '../../registry/contracts/AuthSessionService';
import { OwnPlayer, type PlayerProfileUpdate } from '../../registry/contracts/OwnPlayer';
import { PreferenceStore } from '../../registry/contracts/PreferenceStore';
import { service } from '../../registry/services';

/** Holds the id of the player whose account is being linked, until name and picture are stored. */
const linkingKey = '_keyFacebookLinking';

/** Links the account to Facebook, and takes over the player's name and picture from there. */
export async function linkFacebookAccount(onCredential: () => void): Promise<boolean> {
  const preferences = service(PreferenceStore);
  const user = await service(AuthSessionService).linkFacebookCredential(() => {
    void preferences.setStringPreference(linkingKey, service(OwnPlayer).playerId);
    onCredential();
  });
  if (user) return takeOverProfile(user);
  void preferences.removePreference(linkingKey);
  return false;
}

/** Takes over name and picture if the last run ended while the account was being linked. */
export function finishFacebookLink(): Subscription {
  const { playerId, currentPlayers } = service(OwnPlayer);
  if (service(PreferenceStore).readPreferenceString(linkingKey) !== playerId) return Subscription.EMPTY;
  const session = service(AuthSessionService);
  // The phone may learn only from the backend that the account is linked.
  return combineLatest([session.facebookLinks.pipe(filter(Boolean)), currentPlayers])
    .pipe(take(1))
    .subscribe(() => void takeOverProfile(session.linkedUser));
}

async function takeOverProfile({ displayName, photoUrl }: AuthUser): Promise<boolean> {
  const update: PlayerProfileUpdate = {
    ...(displayName && { displayName }),
    ...(photoUrl && { photo: photoUrl }),
  };
  const { ok } = await service(OwnPlayer).updatePlayerProfile(update);
  if (ok) void service(PreferenceStore).removePreference(linkingKey);
  return ok;
}
