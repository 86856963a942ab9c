import { AddProfilePopup } from '../../profile/AddProfilePopup';
import { InAppNotificationService } from '../../registry/contracts/InAppNotificationService';
import { OwnPlayer } from '../../registry/contracts/OwnPlayer';
import { PreferenceStore } from '../../registry/contracts/PreferenceStore';
import { service } from '../../registry/services';
import { delayMilliseconds } from '../../state/waits';
import { showPopup } from '../../ui/overlays/showPopup';
import { showToast } from '../../ui/overlays/toasts';
import { lookAround, type Show } from './HomePopup';

const mayOffer = 'show_add_profile_details';
/** Set while the popup is open. Phones may close the game when the player takes a photo; then the popup comes again. */
const unanswered = 'add_profile_unanswered';

/** Asks for a name and a photo once, after the first drawing. */
export async function addProfile(): Promise<Show | undefined> {
  const preferences = service(PreferenceStore);
  if (preferences.prefGetBool(mayOffer) === false && !preferences.prefGetBool(unanswered)) return undefined;
  const player = service(OwnPlayer);
  const { user } = await player.loadCurrentPlayer();
  if (user.stats?.drawings !== 1 || user.displayName) return undefined;
  await delayMilliseconds(lookAround);
  return () => {
    void preferences.prefSetBool(mayOffer, false);
    void preferences.prefSetBool(unanswered, true);
    // A notification banner would cover the close button.
    const banners = service(InAppNotificationService);
    banners.dismissBanner();
    banners.clearPendingBanners();
    const popup = showPopup(
      <AddProfilePopup
        onPhoto={async (photo) => {
          if (!(await player.uploadAvatar(photo))) showToast('Your photo could not be saved.');
        }}
        onSubmit={async (name) => {
          if (!(await player.updateDisplayName(name))) showToast('Your name could not be saved.');
        }}
      />,
    );
    void popup.closed.then(() => {
      void preferences.removePreference(unanswered);
      banners.showPendingBanner();
    });
  };
}
