import type { InterstitialAdPlacement, W2EAdPlacement } from '../../records/tracking';
import type { AdRevenue } from '../../registry/contracts/AppAnalytics';
import type { Release } from '../../state/Disposer';

/**
 * Shows one loaded ad. `onShown`: it is on the screen; false when nobody waits for it any more. Resolves when it has
 * led to something, or is over.
 */
export type ShowAd = (onShown: () => boolean) => Promise<boolean>;

export type AdKind = 'banner' | 'interstitial' | 'w2e';

/** Where ads come from. What a network doesn't have is never asked for. */
export interface AdNetwork {
  /** Returns true when the reward is earned. */
  readonly loadRewarded?: (placement: W2EAdPlacement) => Promise<ShowAd>;
  readonly loadInterstitial?: (placement: InterstitialAdPlacement) => Promise<ShowAd>;
  /** At the lower edge. Returns a function to take it away. */
  readonly showBanner?: () => Promise<Release>;
  readonly requestConsent?: () => Promise<void>;
  /** Tells what each ad has earned. */
  readonly watchRevenue?: (onPaid: (kind: AdKind, revenue: AdRevenue) => void) => void;
}
