import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { phoneNetwork } from './phoneNetwork';

const phone = vi.hoisted(() => ({ loaded: [] as string[], shown: [] as string[], loadTime: 0 }));
vi.mock('@capacitor-community/admob', () => {
  const listeners = new Map<string, () => void>();
  const tell = (...events: string[]) => {
    for (const event of events) listeners.get(event)?.();
  };
  return {
    RewardAdPluginEvents: { Showed: 'showed', Rewarded: 'rewarded', Dismissed: 'dismissed' },
    AdMob: {
      initialize: async () => {},
      addListener: async (event: string, listener: () => void) => void listeners.set(event, listener),
      prepareRewardVideoAd: async ({ adId }: { adId: string }) => {
        await new Promise((resolve) => setTimeout(resolve, phone.loadTime));
        phone.loaded.push(adId);
        return { adUnitId: adId };
      },
      showRewardVideoAd: async ({ adId }: { adId: string }) => {
        phone.shown.push(adId);
        tell('showed', 'rewarded', 'dismissed');
      },
    },
  };
});

beforeAll(() => void vi.useFakeTimers());
afterAll(() => void vi.useRealTimers());

test('a loaded ad is shown at once, and none long after the player has asked for it', async () => {
  const rewarded = { shopCoinsW2E: 'coins', specialWordsW2E: 'words', guessGiveUpW2E: 'coins' };
  const units = { banner: '', interstitial: { drawSend: '', event: '' }, rewarded };
  const network = phoneNetwork(units, false);
  const load = async (placement: keyof typeof rewarded) => {
    const loading = network.loadRewarded!(placement);
    await vi.advanceTimersByTimeAsync(0);
    return loading;
  };
  const [coins, words, giveUp] = [
    await load('shopCoinsW2E'),
    await load('specialWordsW2E'),
    await load('guessGiveUpW2E'),
  ];
  expect([await coins(() => true), await words(() => true)]).toEqual([true, true]);
  expect(phone).toMatchObject({ loaded: ['coins', 'words', 'coins'], shown: ['coins', 'words'] });

  // The shop has already shown the ad of this unit.
  phone.loadTime = 20_000;
  const late = expect(giveUp(() => true)).rejects.toThrow('too long');
  await vi.advanceTimersByTimeAsync(30_000);
  await late;
  expect(phone.shown).toHaveLength(2);
});
