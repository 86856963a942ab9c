import type { InterstitialAdPlacement, W2EAdPlacement } from '../../records/tracking';
import type { AdBanner } from '../../registry/contracts/AdService';
import type { AdRevenue } from '../../registry/contracts/AppAnalytics';

/**
 * Shows one loaded ad. It calls `onShown` when the ad is on the screen, which returns false if the game has stopped
 * waiting for it. Resolves when the ad is closed: with true if it earned its reward or was shown.
 */
export type ShowAd = (onShown: () => boolean) => Promise<boolean>;

export type AdKind = 'banner' | 'interstitial' | 'w2e';

export interface NetworkBanner extends AdBanner {
  /** Resolves when the next banner can be shown. */
  remove(): Promise<void>;
}

/** A source of ads. Kinds of ads that a network lacks are undefined. */
export interface AdNetwork {
  /** The loaded ad returns true if the reward is earned. */
  readonly loadRewarded?: (placement: W2EAdPlacement) => Promise<ShowAd>;
  readonly loadInterstitial?: (placement: InterstitialAdPlacement) => Promise<ShowAd>;
  /** Shows a banner at the lower edge. There can be only one, also while it is loading or being removed. */
  readonly showBanner?: () => Promise<NetworkBanner>;
  /** Asks for the permission that iPhones require for personal ads, unless the player has answered before. */
  readonly requestTracking?: () => Promise<void>;
  readonly requestConsent?: () => Promise<void>;
  /** Calls `onPaid` with the revenue of each ad. */
  readonly watchRevenue?: (onPaid: (kind: AdKind, revenue: AdRevenue) => void) => void;
}
