import type { PluginListenerHandle } from '@capacitor/core';
import type { AdMobRevenueData } from '@capacitor-community/admob';
import type { InterstitialAdPlacement, W2EAdPlacement } from '../../records/tracking';
import type { AdUnits } from '../../settings';
import type { AdKind, AdNetwork, ShowAd } from './AdNetwork';

/**
 * The phone's ad network. It holds one loaded ad of each kind, so an ad is loaded again before it is shown if another
 * placement has replaced it.
 */
export function phoneNetwork(units: AdUnits, isTesting: boolean): AdNetwork {
  // Resolves with the module, not with the plugin: the plugin has a method for every name, "then" included, so a
  // promise would treat it as another promise.
  const ready = import('@capacitor-community/admob').then(async (library) => {
    await library.AdMob.initialize({ initializeForTesting: isTesting });
    return library;
  });
  ready.catch((error) => console.warn('The ad network could not be started', error));

  const prepared = new Map<AdKind, string>();
  const prepare = async (kind: 'interstitial' | 'w2e', adId: string) => {
    const { AdMob } = await ready;
    if (prepared.get(kind) === adId) return;
    prepared.delete(kind);
    if (kind === 'w2e') await AdMob.prepareRewardVideoAd({ adId, isTesting });
    else await AdMob.prepareInterstitial({ adId, isTesting });
    prepared.set(kind, adId);
  };

  return {
    async loadRewarded(placement: W2EAdPlacement): Promise<ShowAd> {
      const adId = units.rewarded[placement];
      await prepare('w2e', adId);
      return async (onShown) => {
        await prepare('w2e', adId);
        prepared.delete('w2e');
        const { AdMob, RewardAdPluginEvents: events } = await ready;
        let isEarned = false;
        return untilEnd((end) => [
          AdMob.addListener(events.Showed, () => void onShown()),
          AdMob.addListener(events.Rewarded, () => {
            isEarned = true;
          }),
          AdMob.addListener(events.Dismissed, () => end(isEarned)),
          AdMob.addListener(events.FailedToShow, () => end(false)),
          // Not awaited: it resolves when the reward is earned, before the ad is closed.
          AdMob.showRewardVideoAd()
            .catch(() => end(false))
            .then(() => undefined),
        ]);
      };
    },
    async loadInterstitial(placement: InterstitialAdPlacement): Promise<ShowAd> {
      const adId = placement === 'event' ? units.interstitial.event : units.interstitial.drawSend;
      await prepare('interstitial', adId);
      return async (onShown) => {
        await prepare('interstitial', adId);
        prepared.delete('interstitial');
        const { AdMob, InterstitialAdPluginEvents: events } = await ready;
        return untilEnd((end) => [
          AdMob.addListener(events.Showed, () => void onShown()),
          AdMob.addListener(events.Dismissed, () => end(true)),
          AdMob.addListener(events.FailedToShow, () => end(false)),
          AdMob.showInterstitial()
            .catch(() => end(false))
            .then(() => undefined),
        ]);
      };
    },
    async showBanner() {
      const { AdMob, BannerAdPluginEvents: events, BannerAdPosition, BannerAdSize } = await ready;
      const isLoaded = await untilEnd((end) => [
        AdMob.addListener(events.Loaded, () => end(true)),
        AdMob.addListener(events.FailedToLoad, () => end(false)),
        // Not awaited: it resolves before the ad has loaded.
        AdMob.showBanner({
          adId: units.banner,
          isTesting,
          adSize: BannerAdSize.BANNER,
          position: BannerAdPosition.BOTTOM_CENTER,
        })
          .catch(() => end(false))
          .then(() => undefined),
      ]);
      if (!isLoaded) throw new Error('The banner could not be loaded');
      return {
        setVisible: (isVisible) => void (isVisible ? AdMob.resumeBanner() : AdMob.hideBanner()),
        remove: () => void AdMob.removeBanner(),
      };
    },
    async requestTracking() {
      // Doesn't wait until the network has started, since home waits for the answer.
      const { AdMob } = await import('@capacitor-community/admob');
      const { status } = await AdMob.trackingAuthorizationStatus();
      if (status === 'notDetermined') await AdMob.requestTrackingAuthorization();
    },
    async requestConsent() {
      const { AdMob, AdmobConsentStatus } = await ready;
      const { status, isConsentFormAvailable } = await AdMob.requestConsentInfo();
      if (isConsentFormAvailable && status === AdmobConsentStatus.REQUIRED) await AdMob.showConsentForm();
    },
    watchRevenue(onPaid) {
      const paid =
        (kind: AdKind) =>
        ({ valueMicros, currencyCode, networkName }: AdMobRevenueData) =>
          onPaid(kind, {
            source: 'admob_sdk',
            revenue: valueMicros / 1_000_000,
            currency: currencyCode,
            network: networkName,
          });
      ready.then(
        ({ AdMob, BannerAdPluginEvents, InterstitialAdPluginEvents, RewardAdPluginEvents }) => {
          void AdMob.addListener(BannerAdPluginEvents.AdPaid, paid('banner'));
          void AdMob.addListener(InterstitialAdPluginEvents.AdImpression, paid('interstitial'));
          void AdMob.addListener(RewardAdPluginEvents.AdImpression, paid('w2e'));
        },
        () => {},
      );
    },
  };
}

type Listening = Promise<PluginListenerHandle | undefined>;

/** Adds listeners with `listen`, and removes them when one of them calls `end`. Returns its result. */
async function untilEnd(listen: (end: (result: boolean) => void) => readonly Listening[]): Promise<boolean> {
  let listeners: readonly Listening[] = [];
  try {
    return await new Promise<boolean>((resolve) => {
      listeners = listen(resolve);
    });
  } finally {
    for (const listener of listeners) void listener.then((handle) => handle?.remove());
  }
}
