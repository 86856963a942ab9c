import { beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { type InspirationAsset, inspirationAssetShape } from '../../records/InspirationAsset';
import { newWord } from '../../records/Word';
import { AdService } from '../../registry/contracts/AdService';
import { AppAnalytics } from '../../registry/contracts/AppAnalytics';
import { Backend } from '../../registry/contracts/Backend';
import { InventoryService } from '../../registry/contracts/InventoryService';
import { appScope } from '../../registry/services';
import { noAds } from '../../services/ads/noAds';
import { DrawingInspirationLoader } from '../DrawingInspirationLoader';
import { InspirationStoreBloc } from './InspirationStoreBloc';

vi.mock('../../ui/coins/openShop', () => ({ openShop: vi.fn(async () => {}) }));
const { openShop } = await import('../../ui/coins/openShop');

const asset = (id: string, fields = {}) => inspirationAssetShape.read({ id, word: id, name: id, ...fields });
const house = asset('house');
const cat = asset('cat', { costType: 'coin', cost: 5, difficulty: 'medium' });
const dog = asset('dog', { costType: 'w2e', difficulty: 'hard' });

let coins: number;
let adIsWatched: boolean;
let adIsReady: boolean;
const call = vi.fn();

beforeEach(() => {
  coins = 5;
  adIsWatched = true;
  adIsReady = true;
  vi.mocked(openShop).mockClear();
  const answer = { success: true, data: { assets: [dog, house, cat], recommendedAssets: [] } };
  call.mockReset().mockResolvedValue(JSON.stringify(answer));
});

beforeAll(() => {
  appScope.register(Backend, { functions: { call } } as unknown as Backend);
  appScope.register(AppAnalytics, { logEvent: () => {} } as unknown as AppAnalytics);
  appScope.register(AdService, {
    ...noAds,
    offersRewards: true,
    isRewardedAdReady: () => adIsReady,
    showRewardedAd: async () => adIsWatched,
  });
  appScope.register(InventoryService, {
    get inventory() {
      return { coins };
    },
    spendCoins: (amount: number) => {
      coins -= amount;
      return 'success';
    },
  } as unknown as InventoryService);
});

async function open() {
  const loader = new DrawingInspirationLoader({ ...newWord(), word: 'HOUSE' });
  const picked: string[] = [];
  const leave = vi.fn();
  const store = new InspirationStoreBloc({ loader, onPicked: ({ id }) => picked.push(id), leave });
  await vi.waitFor(() => expect(store.state.assets).toHaveLength(3));
  const add = async (added: InspirationAsset, times = 1) => {
    for (let time = 0; time < times; time++) store.add({ type: 'AddInspirationAsset', asset: added });
    await new Promise((resolve) => setTimeout(resolve));
  };
  return { loader, store, picked, leave, add };
}

it('lists the easiest first, and sells a picture once even after several taps', async () => {
  const { loader, store, picked, leave, add } = await open();
  expect(store.state.assets.map(({ id }) => id)).toEqual(['house', 'cat', 'dog']);
  await add(cat, 3);
  expect([coins, picked, leave.mock.calls.length]).toEqual([0, ['cat'], 1]);
  expect((await loader.unsavedAssetsByDifficulty()).map(({ id }) => id)).toEqual(['house', 'dog']);
});

it('never charges again for a picture that the player has, in any list', async () => {
  const { loader, store, picked } = await open();
  loader.saveAsset(cat);
  store.add({ type: 'InspirationAssetTapped', asset: { ...cat } });
  expect([coins, picked, store.state.chosen]).toEqual([5, ['cat'], undefined]);
});

it('opens the shop if the player has too few coins', async () => {
  coins = 4;
  const { picked, add } = await open();
  await add(cat);
  expect([coins, picked, vi.mocked(openShop).mock.calls.length]).toEqual([4, [], 1]);
});

it('gives a picture for an ad that was watched to its end', async () => {
  const { store, picked, add } = await open();
  adIsWatched = false;
  await add(dog);
  adIsReady = false;
  await add(dog);
  await vi.waitFor(() => expect(store.state.isAdMissing).toBe(true));
  expect([picked, store.state.isAdMissing]).toEqual([[], true]);
  adIsReady = adIsWatched = true;
  await add(dog);
  expect(picked).toEqual(['dog']);
});

it('searches once the player stops typing, and tells a lost connection from an empty result', async () => {
  vi.useFakeTimers();
  const loader = new DrawingInspirationLoader({ ...newWord(), word: 'HOUSE' });
  const store = new InspirationStoreBloc({ loader, onPicked: () => {}, leave: () => {} });
  const type = async (query: string) => {
    store.add({ type: 'InspirationQueryChanged', query });
    await vi.advanceTimersByTimeAsync(400);
  };
  await vi.advanceTimersByTimeAsync(0);
  call.mockClear();
  for (const query of ['c', 'ca', 'cat']) await type(query);
  await vi.advanceTimersByTimeAsync(200);
  expect(call.mock.calls.map(([, { word }]) => word)).toEqual(['cat HOUSE']);
  expect(store.state.search?.found).toHaveLength(3);
  const complaint = vi.spyOn(console, 'warn').mockImplementation(() => {});
  call.mockRejectedValue(new Error('offline'));
  await type('dog');
  await vi.advanceTimersByTimeAsync(200);
  expect(store.state.search).toEqual({ query: 'dog', status: 'failed', found: [] });
  complaint.mockRestore();
  vi.useRealTimers();
});
