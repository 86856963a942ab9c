import { nowMillis } from '../../backend/clock';
import { TrackingEvent } from '../../records/tracking';
import { AdService } from '../../registry/contracts/AdService';
import { AppAnalytics } from '../../registry/contracts/AppAnalytics';
import { InventoryService } from '../../registry/contracts/InventoryService';
import { PreferenceStore } from '../../registry/contracts/PreferenceStore';
import { service } from '../../registry/services';
import { freeCoins } from '../../services/ads/freeCoins';
import { ConfirmPopup } from '../../ui/overlays/ConfirmPopup';
import { showPopup } from '../../ui/overlays/showPopup';
import { showToast } from '../../ui/overlays/toasts';
import { picture } from '../../ui/pictures/picture';

const placement = 'shopCoinsW2E';
const lastRewardKey = 'last_shopw2e_ts';
const videoInterval = 121_000;

/** Returns when the next video for coins is offered: two minutes after the last one. */
export function nextFreeCoins(now = nowMillis()): number {
  const last = service(PreferenceStore).prefGetInt(lastRewardKey) ?? 0;
  // A time in the future was saved before the clock was set back.
  return last > now ? now : last + videoInterval;
}

export const isFreeCoinsDue = (now = nowMillis()): boolean => now >= nextFreeCoins(now);

/** Offers a video for coins when the player leaves the shop. */
export function offerFreeCoins(): void {
  if (!service(AdService).offersRewards || !isFreeCoinsDue()) return;
  const analytics = service(AppAnalytics);
  analytics.logEvent(TrackingEvent.adW2EClick, { ad_unit_id: placement });
  if (!service(AdService).isRewardedAdReady(placement)) return;
  showPopup(
    <ConfirmPopup
      title="Earn Free Coins?"
      message={`Watch a short video to earn ${freeCoins} free coins`}
      picture={<img src={picture('w2e_coins_img')} alt="" style={{ width: 'calc(140 * var(--u))' }} />}
      confirmLabel="Watch"
      cancelLabel="Not Now"
      onConfirm={() => watchForCoins()}
    />,
  );
  analytics.logEvent(TrackingEvent.shopW2EPopup);
}

/** Called when the player asks for the video in the shop. */
export async function requestFreeCoins(onRefused: () => void): Promise<void> {
  const ads = service(AdService);
  service(AppAnalytics).logEvent(TrackingEvent.adW2EClick, { ad_unit_id: placement });
  if (ads.isRewardedAdReady(placement)) return watchForCoins(onRefused);
  ads.preloadRewardedAd(placement);
  showToast('Ad is not available now, please try again later.');
}

/**
 * Shows a video and gives the player coins for it. `onRefused` is called if the backend refuses the coins; the next
 * video is then offered at once.
 */
export async function watchForCoins(onRefused?: () => void): Promise<void> {
  if (!(await service(AdService).showRewardedAd(placement))) return;
  const preferences = service(PreferenceStore);
  const stored = service(InventoryService).grantReward({ coins: freeCoins }, 'shopw2e');
  await preferences.prefSetInt(lastRewardKey, nowMillis());
  // Not awaited, since a bad connection can delay the backend's response for long.
  void stored.then(async (isStored) => {
    if (isStored) return;
    await preferences.prefSetInt(lastRewardKey, 0);
    onRefused?.();
  });
}
