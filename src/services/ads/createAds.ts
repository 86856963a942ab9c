import { Capacitor } from '@capacitor/core';
import type { AdService } from '../../registry/contracts/AdService';
import { settings } from '../../settings';
import type { AdNetwork } from './AdNetwork';
import { GameAds } from './GameAds';
import { noAds } from './noAds';

/** Used without an ad network: Pencilo naps for a few seconds in place of a video. */
const standInAds: AdNetwork = {
  loadRewarded: async (placement) => async (onShown) => {
    const { showStandInAd } = await import('./StandInAd');
    return onShown() && showStandInAd(placement);
  },
};

/** Returns the ads that this build is configured for. */
export async function createAds(): Promise<AdService> {
  const { units, isTesting, hasStandIn } = settings.ads;
  if (units && Capacitor.isNativePlatform()) {
    const { phoneNetwork } = await import('./phoneNetwork');
    return new GameAds(phoneNetwork(units, isTesting));
  }
  return hasStandIn ? new GameAds(standInAds) : noAds;
}
