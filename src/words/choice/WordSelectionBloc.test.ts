import { beforeEach, expect, test, vi } from 'vitest';
import { byDifficulty, newWord, type Word } from '../../records/Word';
import { AdService } from '../../registry/contracts/AdService';
import { AppAnalytics } from '../../registry/contracts/AppAnalytics';
import { InventoryService } from '../../registry/contracts/InventoryService';
import { type WordChoice, WordService } from '../../registry/contracts/WordService';
import { openPlayerScope, service } from '../../registry/services';
import { appNavigator } from '../../ui/navigation/Navigator';
import { WordSelectionBloc } from './WordSelectionBloc';

const daily: Word = { ...newWord(), word: 'EAGLE', wordType: 'dailySpecial' };
const special: Word = { ...newWord(), word: 'TACO', categoryId: 3, wordType: 'special' };
let coins: number;
let offered: number;
let watchedToTheEnd: boolean;
let keptFor: string | undefined;

const choice = (): WordChoice => {
  offered += 1;
  keptFor = 'game';
  const words = byDifficulty((difficulty) => ({
    ...newWord(),
    difficulty,
    word: `${difficulty} ${offered}`,
  }));
  return { words, specialWords: [special], dailySpecialWord: daily };
};
const opened = () => appNavigator.names.at(-1);

function select(): WordSelectionBloc {
  return new WordSelectionBloc({
    id: 'game',
    properties: {},
    offer: choice,
    refresh: choice,
    draw: () => void appNavigator.replace('/draw' as never, [] as never),
  });
}
const pick = async (bloc: WordSelectionBloc, word: Word) => {
  bloc.add({ type: 'WordChosenEvent', word });
  await Promise.resolve();
  await Promise.resolve();
};

beforeEach(() => {
  [coins, offered, watchedToTheEnd] = [9, 0, false];
  appNavigator.setTable((name) => ({ name, content: () => null, transition: 'none' }));
  void appNavigator.replaceAll('/wordSelection' as never, [] as never);
  const scope = openPlayerScope();
  const words = {
    clearCachedWordChoice: () => {
      keptFor = undefined;
    },
    dailySpecialWordPrice: () => 10,
  };
  const inventory = {
    spendCoins: (price: number) => {
      if (coins < price) return 'insufficientBalance';
      coins -= price;
      return 'success';
    },
  };
  const ads = {
    offersRewards: true,
    isRewardedAdReady: () => true,
    showRewardedAd: async () => watchedToTheEnd,
  };
  scope.register(WordService, words as unknown as WordService);
  scope.register(InventoryService, inventory as unknown as InventoryService);
  scope.register(AdService, ads as unknown as AdService);
  scope.register(AppAnalytics, { logEvent: () => {} } as unknown as AppAnalytics);
});

test('words that come late are still offered, and only a failure is called one', async () => {
  vi.useFakeTimers();
  vi.spyOn(console, 'error').mockImplementation(() => {});
  let [arrive, fail] = [() => {}, () => {}];
  const loaded = () =>
    new Promise<void>((resolve, reject) => {
      [arrive, fail] = [resolve, () => reject(new Error('offline'))];
    });
  Object.assign(service(WordService), { loaded });
  const offer = vi.fn(choice).mockImplementationOnce(() => {
    throw new Error('The words are still loading');
  });
  const onOffered = vi.fn();
  const delegate = { id: 'game', properties: {}, offer, onOffered, refresh: choice, draw: () => {} };
  const bloc = new WordSelectionBloc(delegate);
  bloc.begin();
  await vi.advanceTimersByTimeAsync(60_000);
  expect(bloc.state).toEqual({});
  fail();
  await vi.advanceTimersByTimeAsync(60_000);
  expect(bloc.state).toEqual({ failed: true });
  arrive();
  await vi.advanceTimersByTimeAsync(0);
  expect([bloc.state.choice?.words.easy.word, bloc.state.failed]).toEqual(['easy 1', undefined]);
  bloc.add({ type: 'WordRefreshEvent' });
  expect(onOffered).toHaveBeenCalledOnce();
  vi.useRealTimers();
  vi.restoreAllMocks();
});

test('new words cost coins, and without enough of them the shop opens', () => {
  const bloc = select();
  bloc.add({ type: 'WordRefreshEvent' });
  expect([coins, bloc.state.choice?.words.easy.word]).toEqual([4, 'easy 2']);
  bloc.add({ type: 'WordRefreshEvent' });
  expect([coins, bloc.state.choice?.words.easy.word, opened()]).toEqual([4, 'easy 2', '/shop']);
});

test.each<[string, Word, canPay: boolean, opens: string]>([
  ['a word of the packs', { ...newWord(), word: 'CAT' }, false, '/draw'],
  ['a daily word for too few coins', daily, false, '/shop'],
  ['a daily word for its price', daily, true, '/draw'],
  ['a special word without watching to the end', special, false, '/wordSelection'],
  ['a special word after watching', special, true, '/draw'],
])('%s', async (_, word, canPay, opens) => {
  if (canPay) [coins, watchedToTheEnd] = [10, true];
  await pick(select(), word);
  expect(opened()).toBe(opens);
  // Players who return without having drawn get the same words.
  expect(keptFor).toBe(opens === '/draw' ? undefined : 'game');
});
