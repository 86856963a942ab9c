import { AuthSessionService } from '../../registry/contracts/AuthSessionService';
import { OwnPlayer, type PlayerProfileUpdate } from '../../registry/contracts/OwnPlayer';
import { service } from '../../registry/services';
import { AppPopup } from '../../ui/overlays/AppPopup';
import { showPopup } from '../../ui/overlays/showPopup';
import { showToast } from '../../ui/overlays/toasts';

/** Adds Facebook to the account; the player takes over the name and picture from there. */
async function linkFacebookAccount(): Promise<boolean> {
  const user = await service(AuthSessionService).linkFacebookCredential();
  if (!user) return false;
  const update: PlayerProfileUpdate = {
    ...(user.displayName && { displayName: user.displayName }),
    ...(user.photoUrl && { photo: user.photoUrl }),
  };
  return (await service(OwnPlayer).updatePlayerProfile(update)).ok;
}

/** What a "connect Facebook" button does. True when the account is linked now; otherwise the player is told. */
export async function connectFacebook(): Promise<boolean> {
  const isLinked = await linkFacebookAccount();
  if (isLinked) {
    showToast('You are connected to Facebook!', { isDone: true });
  } else {
    showPopup(
      <AppPopup
        title="Error!"
        message="Facebook login failed!"
        image="popup_sad"
        buttonLabel="Okay"
        height={200}
      />,
    );
  }
  return isLinked;
}
