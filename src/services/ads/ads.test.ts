import { Subject } from 'rxjs';
import { afterAll, beforeEach, expect, test, vi } from 'vitest';
import { expectLog } from '../../../server/testing/expectLog';
import { type InterstitialAdPlacement, TrackingEvent } from '../../records/tracking';
import { AppAnalytics } from '../../registry/contracts/AppAnalytics';
import { type AppEvent, AppEventBus } from '../../registry/contracts/AppEventBus';
import { FtueProgressService } from '../../registry/contracts/FtueProgressService';
import { OwnPlayer } from '../../registry/contracts/OwnPlayer';
import { RemoteConfigService } from '../../registry/contracts/RemoteConfigService';
import { closePlayerScope, openPlayerScope } from '../../registry/services';
import { showPopup } from '../../ui/overlays/showPopup';
import type { AdNetwork } from './AdNetwork';
import {
  builtInInterstitials,
  isInterstitialDue,
  readBannerConfig,
  readInterstitialConfig,
} from './adConfig';
import { GameAds } from './GameAds';

let seconds = 0;
const logEvent = vi.fn();
const events = new Subject<AppEvent>();
const config = { interstitial_ad_config: '', banner_ad_config: '' };

beforeEach(() => {
  vi.useFakeTimers();
  seconds = 0;
  const scope = openPlayerScope();
  logEvent.mockClear();
  scope.register(AppAnalytics, { logEvent } as unknown as AppAnalytics);
  scope.register(AppEventBus, events);
  scope.register(FtueProgressService, { startCount: 2 } as FtueProgressService);
  scope.register(OwnPlayer, { currentPlayer: { user: {} } } as OwnPlayer);
  const getRemoteString = async (key: string) => config[key as keyof typeof config];
  scope.register(RemoteConfigService, { getRemoteString } as unknown as RemoteConfigService);
});
afterAll(() => {
  closePlayerScope();
  vi.useRealTimers();
});

const calm = { startCount: 1, drawings: 3, running: 100, pause: 100 };
test.each([
  ['the first game is left in peace', {}, false],
  ['from the fourth drawing on', { drawings: 4 }, true],
  ['another day', { startCount: 2 }, true],
  ['not in the first minute', { startCount: 2, running: 59 }, false],
  ['not soon after the last one', { startCount: 2, pause: 59 }, false],
])('an interstitial is due: %s', (_, moment, isDue) => {
  expect(isInterstitialDue({ ...calm, ...moment }, builtInInterstitials, 'drawSend')).toBe(isDue);
});

test('an invalid configuration is ignored', () => {
  const limits = { ...builtInInterstitials.limits, drawSend: 180 };
  const read = readInterstitialConfig;
  expect(read('{"interstitial_initial_limit": "90", "interstitial_limit": {"drawSend": 180}}')).toEqual({
    initialLimit: 60,
    limits,
  });
  for (const text of ['', '{"interstitial_initial_limit": 9}', '{"interstitial_limit": {"event": true}}']) {
    expect(read(text)).toBe(builtInInterstitials);
  }
  expect(readBannerConfig('{"enabled": true}')).toBe(false);
  expect(readBannerConfig('{"enabled": true, "screens": {"drawing": true}}')).toBe(true);
});

test('the game goes on if an ad never starts or never ends, and an ad that starts too late isn’t counted', async () => {
  let begin = () => true;
  const network: AdNetwork = {
    loadRewarded: async () => (onShown) =>
      new Promise(() => {
        begin = onShown;
      }),
  };
  const ads = new GameAds(network);
  await ads.startAdService();
  await vi.advanceTimersByTimeAsync(0);
  const slow = ads.showRewardedAd('shopCoinsW2E');
  await vi.advanceTimersByTimeAsync(10_000);
  expect([await slow, begin()]).toEqual([false, false]);

  const endless = ads.showRewardedAd('shopCoinsW2E');
  const question = showPopup('Exit?');
  expect(begin()).toBe(true);
  expect(question.open).toBe(false);
  await vi.advanceTimersByTimeAsync(200_000);
  expect(await endless).toBe(false);
});

test('a player who watches an ad for a reward doesn’t count as idle', async () => {
  const heard: AppEvent[] = [];
  const hearing = events.subscribe((event) => heard.push(event));
  const ads = new GameAds({ loadRewarded: async () => async (onShown) => onShown() });
  await ads.startAdService();
  await vi.advanceTimersByTimeAsync(0);
  const watching = ads.showRewardedAd('specialWordsW2E');
  expect(heard).toEqual([{ type: 'RewardedAdShownEvent', shown: true }]);
  expect(await watching).toBe(true);
  expect(heard.at(-1)).toEqual({ type: 'RewardedAdShownEvent', shown: false });
  hearing.unsubscribe();
});

test('an ad that could not be loaded at the start is there the next time that it may be offered', async () => {
  expectLog('warn', 'The ad guessGiveUpW2E cannot be loaded');
  let isOnline = false;
  const loadRewarded = async (placement: string) => {
    if (!isOnline && placement === 'guessGiveUpW2E') throw new Error('No line');
    return async () => true;
  };
  const ads = new GameAds({ loadRewarded });
  await ads.startAdService();
  await vi.advanceTimersByTimeAsync(0);
  isOnline = true;
  expect(ads.isRewardedAdReady('guessGiveUpW2E')).toBe(false);
  await vi.advanceTimersByTimeAsync(0);
  expect(ads.isRewardedAdReady('guessGiveUpW2E')).toBe(true);
});

test('one interstitial at a time is loaded, shown when due, and followed by a pause', async () => {
  expectLog('warn', 'The ad drawSend cannot be loaded');
  const shown: InterstitialAdPlacement[] = [];
  const load = vi.fn().mockRejectedValueOnce(new Error('No line'));
  load.mockImplementation(async (placement: InterstitialAdPlacement) => async (onShown: () => boolean) => {
    shown.push(placement);
    return onShown();
  });
  const ads = new GameAds({ loadInterstitial: load }, () => seconds);
  await ads.startAdService();
  await vi.advanceTimersByTimeAsync(30_000);
  expect(load).toHaveBeenCalledTimes(2);
  for (const moment of [59, 60, 119, 120]) {
    seconds = moment;
    await ads.showInterstitial('drawSend');
    await vi.advanceTimersByTimeAsync(0);
  }
  expect(shown).toEqual(['drawSend', 'drawSend']);
  await ads.showInterstitial('drawSend', true);
  expect(shown).toHaveLength(3);
});

test('a banner that can’t be loaded is tried again, and every attempt is reported', async () => {
  config.banner_ad_config = '{"enabled": true, "screens": {"drawing": true}}';
  const banner = { setVisible: vi.fn(), remove: vi.fn(async () => {}) };
  const showBanner = vi.fn(async () => banner);
  for (let time = 0; time < 2; time++) showBanner.mockRejectedValueOnce(new Error('No ad'));
  const ads = new GameAds({ showBanner });
  await ads.startAdService();
  const shown = ads.showDrawingBanner({ width: 320, height: 50 });
  await vi.advanceTimersByTimeAsync(0);
  const loads = logEvent.mock.calls.filter(([event]) => event === TrackingEvent.adBannerLoad);
  expect(loads.map(([, { success }]) => success)).toEqual([false, false, true]);

  // The next screen may open before the last one is closed.
  ads.showDrawingBanner({ width: 320, height: 50 });
  await vi.advanceTimersByTimeAsync(0);
  expect(showBanner).toHaveBeenCalledTimes(3);
  shown?.remove();
  await vi.advanceTimersByTimeAsync(0);
  expect(banner.remove).toHaveBeenCalledOnce();
  expect(showBanner).toHaveBeenCalledTimes(4);
});
