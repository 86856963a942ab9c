import type { InterstitialAdPlacement, W2EAdPlacement } from '../../records/tracking';
import { serviceKey } from '../Registry';

/** An ad that the phone shows above everything in the game. */
export interface AdBanner {
  setVisible(isVisible: boolean): void;
  remove(): void;
}

/** Shows advertisements. The game never waits for an ad that can't be shown. */
export interface AdService {
  /** Called each time home opens. Only the first call has an effect. */
  startAdService(): Promise<void>;
  /** Asks players with an iPhone, once, whether ads may use data of other apps. Resolves after any answer. */
  requestTracking(): Promise<void>;
  /**
   * Asks for consent to personal ads where the law requires it, but not in a player's first session or before the
   * second drawing.
   */
  requestAdConsent(): Promise<void>;

  /** False if the game has no rewarded ads. Then nothing is offered for watching one. */
  readonly offersRewards: boolean;
  /** If not, an ad is loaded for the next time: there may have been no connection, or no ad, when the game started. */
  isRewardedAdReady(placement: W2EAdPlacement): boolean;
  /** Called by screens that are about to offer an ad. */
  preloadRewardedAd(placement: W2EAdPlacement): void;
  /**
   * Shows an ad. Returns whether the player has earned the reward, as soon as that is certain. Meanwhile they don't count as
   * idle.
   */
  showRewardedAd(placement: W2EAdPlacement): Promise<boolean>;

  preloadInterstitial(placement: InterstitialAdPlacement): void;
  /**
   * Shows an ad between two screens if one is due. `isDue` says so without a look at earlier ads. Resolves when the
   * next screen can open.
   */
  showInterstitial(placement: InterstitialAdPlacement, isDue?: boolean): Promise<void>;

  /** Shows a banner below the drawing if it fits into this space, in screen pixels. */
  showDrawingBanner(room: { readonly width: number; readonly height: number }): AdBanner | undefined;
}
export const AdService = serviceKey<AdService>('AdService');
