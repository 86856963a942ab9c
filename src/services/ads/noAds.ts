import type { AdService } from '../../registry/contracts/AdService';

/** Used where the game has no ads at all. */
export const noAds: AdService = {
  startAdService: async () => {},
  requestTracking: async () => {},
  requestAdConsent: async () => {},
  offersRewards: false,
  isRewardedAdReady: () => false,
  preloadRewardedAd: () => {},
  showRewardedAd: async () => false,
  preloadInterstitial: () => {},
  showInterstitial: async () => {},
  showDrawingBanner: () => undefined,
};
