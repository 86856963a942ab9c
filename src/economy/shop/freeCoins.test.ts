import { afterAll, expect, it, vi } from 'vitest';
import { AdService } from '../../registry/contracts/AdService';
import { AppAnalytics } from '../../registry/contracts/AppAnalytics';
import { InventoryService } from '../../registry/contracts/InventoryService';
import { PreferenceStore } from '../../registry/contracts/PreferenceStore';
import { closePlayerScope, openPlayerScope } from '../../registry/services';
import { noAds } from '../../services/ads/noAds';
import { isFreeCoinsDue, requestFreeCoins, watchForCoins } from './freeCoins';

afterAll(() => {
  closePlayerScope();
  vi.useRealTimers();
});

it('gives coins for a video that was watched, and offers the next one two minutes later', async () => {
  vi.useFakeTimers();
  const scope = openPlayerScope();
  const kept = new Map<string, number>();
  const showRewardedAd = vi.fn().mockResolvedValueOnce(false).mockResolvedValue(true);
  const grantReward = vi.fn().mockResolvedValueOnce(false).mockResolvedValue(true);
  scope.register(AdService, {
    ...noAds,
    offersRewards: true,
    isRewardedAdReady: () => true,
    showRewardedAd,
  });
  scope.register(InventoryService, { grantReward } as unknown as InventoryService);
  scope.register(PreferenceStore, {
    prefGetInt: (key: string) => kept.get(key),
    prefSetInt: async (key: string, value: number) => kept.set(key, value) === kept,
  } as unknown as PreferenceStore);

  await watchForCoins();
  expect([grantReward.mock.calls.length, isFreeCoinsDue()]).toEqual([0, true]);
  // The backend has refused these coins.
  await new Promise<void>((resolve) => void watchForCoins(resolve));
  expect(isFreeCoinsDue()).toBe(true);
  await watchForCoins();
  expect(grantReward).toHaveBeenLastCalledWith({ coins: 20 }, 'shopw2e');
  vi.advanceTimersByTime(120_999);
  expect(isFreeCoinsDue()).toBe(false);
  vi.advanceTimersByTime(1);
  expect(isFreeCoinsDue()).toBe(true);
});

it('loads a video if none is there when the player asks for one', async () => {
  const scope = openPlayerScope();
  const preloadRewardedAd = vi.fn();
  const showRewardedAd = vi.fn();
  scope.register(AppAnalytics, { logEvent: () => {} } as unknown as AppAnalytics);
  scope.register(AdService, { ...noAds, preloadRewardedAd, showRewardedAd });
  await requestFreeCoins(() => {});
  expect(preloadRewardedAd).toHaveBeenCalledOnce();
  expect(showRewardedAd).not.toHaveBeenCalled();
});
