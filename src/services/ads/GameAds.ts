import { drawingsMade } from '../../records/PlayerRecord';
import {
  type InterstitialAdPlacement,
  rewardedPlacements,
  TrackingEvent,
  type W2EAdPlacement,
} from '../../records/tracking';
import type { AdBanner, AdService } from '../../registry/contracts/AdService';
import { AppAnalytics } from '../../registry/contracts/AppAnalytics';
import { AppEventBus } from '../../registry/contracts/AppEventBus';
import { FtueProgressService } from '../../registry/contracts/FtueProgressService';
import { OwnPlayer } from '../../registry/contracts/OwnPlayer';
import { RemoteConfigService } from '../../registry/contracts/RemoteConfigService';
import { service } from '../../registry/services';
import { delayed } from '../../state/waits';
import { appNavigator } from '../../ui/navigation/Navigator';
import { closePopups } from '../../ui/overlays/overlays';
import type { AdNetwork, NetworkBanner } from './AdNetwork';
import {
  builtInInterstitials,
  isInterstitialDue,
  readBannerConfig,
  readInterstitialConfig,
} from './adConfig';
import { maxAttempts, PreloadedAds } from './PreloadedAds';

/** Space that a banner needs, in screen pixels. */
const banner = { width: 300, height: 50 };

/** Decides when the game shows which ad, for any ad network. */
export class GameAds implements AdService {
  readonly offersRewards: boolean;
  private readonly rewarded: PreloadedAds<W2EAdPlacement>;
  private readonly interstitials: PreloadedAds<InterstitialAdPlacement>;
  private readonly lastShown = new Map<InterstitialAdPlacement, number>();
  private config = builtInInterstitials;
  private hasBanners = false;
  /** Resolves when the last screen with a banner is closed and its banner is gone. */
  private bannerGone = Promise.resolve();
  private isStarted = false;

  /**
   * `clock` returns the seconds since the game was started. It doesn't depend on the phone's clock, which players can
   * change.
   */
  constructor(
    private readonly network: AdNetwork,
    private readonly clock = () => performance.now() / 1000,
  ) {
    this.offersRewards = network.loadRewarded !== undefined;
    this.rewarded = new PreloadedAds(network.loadRewarded);
    this.interstitials = new PreloadedAds(network.loadInterstitial);
  }

  async startAdService(): Promise<void> {
    if (this.isStarted) return;
    this.isStarted = true;
    this.network.watchRevenue?.((type, revenue) => {
      const analytics = service(AppAnalytics);
      analytics.trackAdRevenue(revenue);
      const { source, currency, network = '', revenue: amount = 0 } = revenue;
      analytics.logEvent(TrackingEvent.adRevenue, { source, revenue: amount, currency, network, type });
    });
    const remote = service(RemoteConfigService);
    this.config = readInterstitialConfig(await remote.getRemoteString('interstitial_ad_config'));
    const { initialLimit, limits } = this.config;
    for (const placement of ['drawSend', 'event'] as const) {
      this.lastShown.set(placement, this.clock() - ((limits[placement] ?? 0) - initialLimit));
    }
    this.hasBanners = readBannerConfig(await remote.getRemoteString('banner_ad_config'));
    for (const placement of rewardedPlacements) this.preloadRewardedAd(placement);
    delayed(Math.trunc(initialLimit / 2) * 1000, () => this.preloadInterstitial('drawSend'));
  }

  async requestTracking(): Promise<void> {
    try {
      await this.network.requestTracking?.();
    } catch (error) {
      console.warn('The permission to track cannot be asked for', error);
    }
  }

  async requestAdConsent(): Promise<void> {
    if (service(FtueProgressService).startCount <= 1 || this.drawings <= 1) return;
    try {
      await this.network.requestConsent?.();
    } catch (error) {
      console.warn('The consent to ads cannot be asked for', error);
    }
  }

  isRewardedAdReady(placement: W2EAdPlacement): boolean {
    const isReady = this.rewarded.has(placement);
    if (!isReady) this.preloadRewardedAd(placement);
    return isReady;
  }

  preloadRewardedAd(placement: W2EAdPlacement): void {
    void this.rewarded.preload(placement);
  }

  async showRewardedAd(placement: W2EAdPlacement): Promise<boolean> {
    this.log(TrackingEvent.adW2EShow, placement);
    const events = service(AppEventBus);
    events.next({ type: 'RewardedAdShownEvent', shown: true });
    // A question that was opened while the ad was still starting would come back after it.
    const isEarned = await this.rewarded.show(placement, () => closePopups(appNavigator.top?.key));
    events.next({ type: 'RewardedAdShownEvent', shown: false });
    if (isEarned) this.log(TrackingEvent.adW2EReward, placement);
    return isEarned;
  }

  preloadInterstitial(placement: InterstitialAdPlacement): void {
    void this.interstitials.preload(placement);
  }

  async showInterstitial(placement: InterstitialAdPlacement, isDue = false): Promise<void> {
    const now = this.clock();
    const moment = {
      startCount: service(FtueProgressService).startCount,
      drawings: this.drawings,
      running: now,
      pause: now - (this.lastShown.get(placement) ?? now),
    };
    if (!this.network.loadInterstitial) return;
    if (!isDue && !isInterstitialDue(moment, this.config, placement)) return;
    this.log(TrackingEvent.adInterstitialEligible, placement);
    if (!this.interstitials.has(placement)) return this.preloadInterstitial(placement);
    const note = () => this.lastShown.set(placement, this.clock());
    await this.interstitials.show(placement, () => {
      note();
      this.log(TrackingEvent.adInterstitialShow, placement);
    });
    note();
  }

  showDrawingBanner({
    width,
    height,
  }: {
    readonly width: number;
    readonly height: number;
  }): AdBanner | undefined {
    const { showBanner } = this.network;
    if (!showBanner || !this.hasBanners || width < banner.width || height < banner.height) return undefined;
    let isWanted = true;
    const load = async (attempt = 1): Promise<NetworkBanner | undefined> => {
      if (!isWanted) return undefined;
      const shown = await showBanner().catch(() => undefined);
      service(AppAnalytics).logEvent(TrackingEvent.adBannerLoad, {
        ad_unit_id: 'drawing',
        screen: 'drawing',
        success: shown !== undefined,
      });
      if (!shown) return attempt < maxAttempts ? load(attempt + 1) : undefined;
      this.log(TrackingEvent.adBannerShow, 'drawing');
      return shown;
    };
    const showing = this.bannerGone.then(() => load());
    let leave = () => {};
    this.bannerGone = new Promise((resolve) => {
      leave = resolve;
    });
    return {
      setVisible: (isVisible) => void showing.then((shown) => shown?.setVisible(isVisible)),
      remove: () => {
        isWanted = false;
        void showing.then((shown) => shown?.remove()).finally(leave);
      },
    };
  }

  private get drawings(): number {
    return drawingsMade(service(OwnPlayer).currentPlayer);
  }

  private log(event: TrackingEvent, placement: string): void {
    service(AppAnalytics).logEvent(event, { ad_unit_id: placement });
  }
}
