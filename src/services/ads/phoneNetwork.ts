import type { PluginListenerHandle } from '@capacitor/core';
import type { AdLoadInfo, AdMobRevenueData } from '@capacitor-community/admob';
import type { InterstitialAdPlacement, W2EAdPlacement } from '../../records/tracking';
import type { AdUnits } from '../../settings';
import { inTime } from '../../state/waits';
import type { AdKind, AdNetwork, ShowAd } from './AdNetwork';

/** Milliseconds in which an ad has to load once the player waits for it. Later it would interrupt the game. */
const reloadTimeout = 5000;

/** The phone's ad network. It holds one loaded ad of each unit. */
export function phoneNetwork(units: AdUnits, isTesting: boolean): AdNetwork {
  // Resolves with the module, not with the plugin: the plugin has a method for every name, "then" included, so a
  // promise would treat it as another promise.
  const ready = import('@capacitor-community/admob').then(async (library) => {
    await library.AdMob.initialize({ initializeForTesting: isTesting });
    return library;
  });
  ready.catch((error) => console.warn('The ad network could not be started', error));

  const held = new Set<string>();
  /** Loads an ad. The result takes it, and returns its id. Placements that share a unit share the ad. */
  const load = async (prepare: () => Promise<AdLoadInfo>): Promise<() => Promise<string>> => {
    const { adUnitId } = await prepare();
    held.add(adUnitId);
    return async () => {
      const isLoaded = held.delete(adUnitId) || (await inTime(reloadTimeout, prepare()));
      if (!isLoaded) throw new Error('The ad has taken too long to load');
      return adUnitId;
    };
  };

  return {
    async loadRewarded(placement: W2EAdPlacement): Promise<ShowAd> {
      const { AdMob, RewardAdPluginEvents: events } = await ready;
      const take = await load(() =>
        AdMob.prepareRewardVideoAd({ adId: units.rewarded[placement], isTesting }),
      );
      return async (onShown) => {
        const adId = await take();
        let isEarned = false;
        return untilEnd((end) => [
          AdMob.addListener(events.Showed, () => void onShown()),
          AdMob.addListener(events.Rewarded, () => {
            isEarned = true;
          }),
          AdMob.addListener(events.Dismissed, () => end(isEarned)),
          AdMob.addListener(events.FailedToShow, () => end(false)),
          // Not awaited: it resolves when the reward is earned, before the ad is closed.
          AdMob.showRewardVideoAd({ adId })
            .catch(() => end(false))
            .then(() => undefined),
        ]);
      };
    },
    async loadInterstitial(placement: InterstitialAdPlacement): Promise<ShowAd> {
      const { AdMob, InterstitialAdPluginEvents: events } = await ready;
      const unit = placement === 'event' ? units.interstitial.event : units.interstitial.drawSend;
      const take = await load(() => AdMob.prepareInterstitial({ adId: unit, isTesting }));
      return async (onShown) => {
        const adId = await take();
        return untilEnd((end) => [
          AdMob.addListener(events.Showed, () => void onShown()),
          AdMob.addListener(events.Dismissed, () => end(true)),
          AdMob.addListener(events.FailedToShow, () => end(false)),
          AdMob.showInterstitial({ adId })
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
        // Fails if the network has removed the banner itself, because it had no other ad to follow.
        setVisible: (isVisible) =>
          void (isVisible ? AdMob.resumeBanner() : AdMob.hideBanner()).catch(() => {}),
        remove: () => AdMob.removeBanner(),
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
