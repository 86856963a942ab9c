import type { InterstitialAdPlacement, W2EAdPlacement } from '../../records/tracking';
import type { Release } from '../../state/Disposer';
import { serviceKey } from '../Registry';

/** Advertisements. Nothing in the game waits for one that can't be shown. */
export interface AdService {
  /** Home calls it each time it opens; only the first counts. */
  startAdService(): Promise<void>;
  /** Asks players who have settled in what their ads may know of them, where the law wants that. */
  requestAdConsent(): Promise<void>;

  /** Whether the game has rewarded ads at all; without them nothing is offered for watching one. */
  readonly offersRewards: boolean;
  isRewardedAdReady(placement: W2EAdPlacement): boolean;
  /** For screens that are about to offer one. */
  preloadRewardedAd(placement: W2EAdPlacement): void;
  /** Answers, when the reward is earned or the ad is over without it, whether the player has earned it. */
  showRewardedAd(placement: W2EAdPlacement): Promise<boolean>;

  preloadInterstitial(placement: InterstitialAdPlacement): void;
  /** Between two screens, if one is due: resolves when the way is free, at once when there is none. */
  showInterstitial(placement: InterstitialAdPlacement): Promise<void>;

  /** Below the drawing, while there is room for it; sizes in screen pixels. Returns a function to take it away. */
  showDrawingBanner(room: { readonly width: number; readonly height: number }): Release;
}
export const AdService = serviceKey<AdService>('AdService');
