import type { InterstitialAdPlacement, W2EAdPlacement } from '../../records/tracking';
import { serviceKey } from '../Registry';

/** Advertisements. Nothing in the game waits for one that can't be shown. */
export interface AdService {
  /** Whether the game has rewarded ads at all; without them nothing is offered for watching one. */
  readonly offersRewards: boolean;
  isRewardedAdReady(placement: W2EAdPlacement): boolean;
  /** Answers, when the ad is over, whether the player has earned the reward. */
  showRewardedAd(placement: W2EAdPlacement): Promise<boolean>;
  /** Between two screens, if one is due: resolves when the way is free, at once when there is none. */
  showInterstitial(placement: InterstitialAdPlacement): Promise<void>;
}
export const AdService = serviceKey<AdService>('AdService');
