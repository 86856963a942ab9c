import type { AdService } from '../../registry/contracts/AdService';

/** For places without an ad network. */
export const noAds: AdService = {
  startAdService: async () => {},
  requestAdConsent: async () => {},
  offersRewards: false,
  isRewardedAdReady: () => false,
  preloadRewardedAd: () => {},
  showRewardedAd: async () => false,
  preloadInterstitial: () => {},
  showInterstitial: async () => {},
  showDrawingBanner: () => () => {},
};
