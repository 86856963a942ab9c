import type { AdService } from '../../registry/contracts/AdService';

/** For places without an ad network. */
export const noAds: AdService = {
  offersRewards: false,
  isRewardedAdReady: () => false,
  showRewardedAd: async () => false,
  showInterstitial: async () => {},
};
