import { firstValueFrom, type Observable } from 'rxjs';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { startTestServer, type TestServer } from '../../../server/testing/testServer';
import type { Backend } from '../../backend/Backend';
import { deleteField } from '../../backend/Documents';
import { type KeyValueStorage, memoryStorage } from '../../backend/storage';
import { documentPath } from '../../records/documentPath';
import { unlimitedCount } from '../../records/PlayerInventory';
import { noPowerups } from '../../records/PowerupCounts';
import { purchaseShape } from '../../records/Purchase';
import { emptyReward } from '../../records/RewardContents';
import { gainOf } from '../progression/LiveProgression';
import type { ReadDataFile } from '../readDataFile';
import { openTestEconomy, readShippedFile } from './openTestEconomy';

let server: TestServer;
beforeAll(async () => {
  server = await startTestServer();
});
afterAll(() => server.close());

const failing = new Set<string>();
const readDataFile: ReadDataFile = async (file) => {
  if (failing.has(file)) throw new Error('no answer');
  return readShippedFile(file);
};

const openPhone = (backend: Backend, playerId: string) => openTestEconomy(backend, playerId, readDataFile);

const soon = <Value>(values: Observable<Value>, expected: unknown) =>
  vi.waitFor(async () => expect(await firstValueFrom(values)).toMatchObject(expected as object));

/** Creates a player who is signed in on two phones. */
async function twoPhones() {
  const storage = memoryStorage();
  const first = await server.connect(storage);
  const { uid } = await first.accounts.signInAnonymously();
  const one = await openPhone(first, uid);
  await one.players.creation.createPlayerFromDisplayName('', '');
  const other = await openPhone(await server.connect(copyOf(storage)), uid);
  await Promise.all([one, other].map(({ inventory }) => soon(inventory.states, { coins: 100 })));
  return { one, other, uid, storage };
}

function copyOf(storage: KeyValueStorage): KeyValueStorage {
  const copy = memoryStorage();
  for (let index = 0; index < storage.length; index++) {
    const key = storage.key(index)!;
    copy.setItem(key, storage.getItem(key)!);
  }
  return copy;
}

test('a new player has colours, coins and boosts; two phones and quick taps end with the right balance', async () => {
  const { one, other, uid } = await twoPhones();
  const { inventory } = one;
  expect(inventory.inventory.powerups).toMatchObject({ hint: 3, bomb: 4, bullseye: 2 });
  expect(inventory.inventory.colors).toHaveLength(10);
  expect(inventory.inventory.colors.every(({ count }) => count === unlimitedCount)).toBe(true);

  expect([inventory.spendCoins(60, 'bullseye'), inventory.spendCoins(60, 'bullseye')]).toEqual([
    'success',
    'insufficientBalance',
  ]);
  // A balance equal to the price is enough.
  expect([inventory.spendCoins(40, 'hint'), inventory.inventory.coins]).toEqual(['success', 0]);
  inventory.earnCoins(40, 'guess');
  expect([inventory.earnCoins(101, 'guess'), inventory.earnCoins(-1, 'guess')]).toEqual([
    'transactionNotALlowed',
    'incorrectInput',
  ]);

  const [pack] = one.shop.advancedColorPacks;
  const [color = 0, second = 0] = pack?.colorCodes ?? [];
  const unlimited = inventory.inventory.colors[0]!;
  inventory.applyInventoryChange(0, [
    { color, count: 3 },
    { ...unlimited, count: 1 },
  ]);
  other.inventory.applyInventoryChange(20, [
    { color, count: 2 },
    { color: second, count: 1 },
  ]);
  inventory.spendBoost('hint');
  other.inventory.spendBoost('hint');
  inventory.consumeDrawingColors([color, color, 0xff000000]);
  for (const phone of [one, other]) {
    await soon(phone.inventory.states, { coins: 60, powerups: { hint: 1 } });
    await vi.waitFor(() =>
      expect(phone.inventory.inventory.colors.slice(10)).toEqual(
        expect.arrayContaining([
          { color, count: 4 },
          { color: second, count: 1 },
        ]),
      ),
    );
    expect(phone.inventory.inventory.colors[0]).toEqual(unlimited);
  }
  const stored = server.services.commits.store.get(['inventory', uid])?.data;
  expect(Object.keys(stored ?? {}).sort()).toEqual(['colors', 'currency', 'powerup']);
  expect(stored?.colors).toHaveLength(12);
});

test('an inventory that is older than a boost has none of it, and counts it from then on', async () => {
  const { one, other, uid } = await twoPhones();
  await one.backend.documents.update(['inventory', uid], [[['powerup', 'bomb'], deleteField()]]);
  await soon(one.inventory.states, { coins: 100, powerups: { hint: 3, bomb: 0 } });
  expect(one.inventory.spendBoost('bomb')).toBe('insufficientBalance');
  expect(one.inventory.applyPowerupDelta({ ...noPowerups, bomb: 2 })).toBe('success');
  expect(one.inventory.spendBoost('bomb')).toBe('success');
  await soon(other.inventory.states, { powerups: { hint: 3, bomb: 1 } });
});

test('a player whom an earlier version left without an inventory gets one at the next start', async () => {
  const { uid, storage } = await twoPhones();
  server.services.commits.run((commit) => commit.delete(['inventory', uid]));
  const { inventory } = await openPhone(await server.connect(copyOf(storage)), uid);
  await soon(inventory.states, { coins: 100, powerups: { hint: 3 } });
});

test('coins that were spent on another phone already are not spent twice', async () => {
  const { one, other } = await twoPhones();
  vi.spyOn(console, 'error').mockImplementation(() => {});
  expect([one.inventory.spendCoins(70, 'hint'), other.inventory.spendCoins(70, 'hint')]).toEqual([
    'success',
    'success',
  ]);
  // What was paid for stays, so nobody reads that it was taken back.
  const phones = [one, other];
  await Promise.all(phones.map(({ inventory }) => inventory.grantReward({ coins: 5 }, 'levelup')));
  for (const { inventory } of phones) await soon(inventory.states, { coins: 40 });
  expect(phones.flatMap(({ refused }) => refused)).toEqual([]);

  for (const { shop } of phones) expect(shop.buyColors([0xff010203], 1, 30, 'shop')).toBe('success');
  await vi.waitFor(() => expect(phones.flatMap(({ refused }) => refused)).toEqual(['change']));
  for (const { inventory } of phones) await soon(inventory.states, { coins: 10 });
});

test('a pack is paid and recorded, or nothing happens', async () => {
  const { one, uid } = await twoPhones();
  const [free, pack] = one.shop.basicColorPacks;
  expect(one.shop.purchaseColorPack(free!)).toBe('incorrectInput');
  expect(one.shop.purchaseColorPack({ ...pack!, price: 100.9 })).toBe('success');
  expect(one.shop.purchaseColorPack(pack!)).toBe('insufficientBalance');
  expect(one.inventory.inventory.coins).toBe(0);
  await vi.waitFor(() => {
    const purchases = server.services.commits.store.query({ collection: ['inventory', uid, 'purchases'] });
    expect(purchases.map(({ data }) => data)).toMatchObject([
      { packId: pack!.id, price: 100.9, success: true },
    ]);
  });
  expect(one.shop.colorInfo(0xff010203)).toEqual({ code: 0xff010203, name: '0xff010203', price: {} });
  expect(one.shop.recommendedBundlePrice([0xff010203])).toBe(3);
});

test('levels are completed in order and rewarded once, even with two phones', async () => {
  const { one, other } = await twoPhones();
  vi.spyOn(console, 'error').mockImplementation(() => {});
  expect(one.levels.addActionXp('drawHard')).toBeUndefined();
  await one.levels.handleLevelUp(20);
  await soon(other.levels.progress, { level: 1, xp: 20 });
  const coins = one.inventory.inventory.coins;
  expect(coins).toBe(120);

  // Both phones reach level 2 before they get each other's changes.
  expect(one.levels.addActionXp('drawHard')).toMatchObject({ leveledUp: true, nextLevel: 2, coins });
  other.levels.addActionXp('guessHard');
  const reward = one.levels.levelRewardAt(1);
  for (const phone of [one, other]) {
    await soon(phone.levels.progress, { level: 2, xp: 20 });
    await soon(phone.inventory.states, { coins: coins + reward.coin });
  }
  expect(Object.keys(one.levels.stats.levelStats ?? {})).toEqual(['0', '1']);
  expect(one.levels.stats.badges).toEqual(['bdgNewbie']);
  // The level stays completed, so nobody reads that it was taken back.
  await vi.waitFor(() => expect([...one.refused, ...other.refused]).toEqual(['levelup']));
});

test('nobody reads that a level was taken back when the news of the phone that was first come late', async () => {
  const { one, other } = await twoPhones();
  await one.levels.handleLevelUp(20);
  await soon(other.levels.progress, { level: 1, xp: 20 });
  vi.spyOn(other.inventory, 'grantReward').mockResolvedValueOnce(false);
  other.levels.addActionXp('guessHard');
  await soon(other.levels.progress, { level: 1 });
  one.levels.addActionXp('drawHard');
  await soon(other.levels.progress, { level: 2 });
  expect(other.refused).toEqual([]);
});

test('a reward brings its experience and score within the same write, and the level that it fills', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const { one, uid } = await twoPhones();
  await one.levels.handleLevelUp(0);
  await soon(one.levels.progress, { level: 1, xp: 0 });
  const { coins } = one.inventory.inventory;
  const reward = { ...emptyReward, coin: 15, xp: one.levels.levelXpThreshold(1) + 5 };
  const purchase = { packId: 'p', price: 1, packType: 'colors', purchaseTime: '', success: true } as const;
  const grant = (score: number) =>
    one.levels.grantRewards([reward], 'groupReward', (batch) => {
      batch.set(documentPath('inventory/purchases', uid, 'once'), purchaseShape.write(purchase));
      one.levels.saveEventScoreIn(batch, 'guessWord', score);
    });
  expect(await Promise.all([grant(20), grant(30)])).toEqual([true, false]);
  await soon(one.levels.progress, { level: 2, xp: 5 });
  const lower = one.backend.documents.batch();
  one.levels.saveEventScoreIn(lower, 'guessWord', 10);
  await lower.commit();
  expect(one.levels.bestScore('guessWord')).toEqual({ score: 20, version: 1 });
  await soon(one.inventory.states, { coins: coins + 15 + one.levels.levelRewardAt(1).coin });
});

test('a level that was filled just before the game was closed is completed at the next start', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const { one, other, uid, storage } = await twoPhones();
  await one.levels.handleLevelUp(0);
  // A phone that is still starting would complete the level itself.
  for (const { levels } of [one, other]) await soon(levels.progress, { level: 1, xp: 0 });
  const { coins } = one.inventory.inventory;
  const gained = one.levels.levelXpThreshold(1) + 5;
  await one.backend.documents.update(documentPath('private_user', uid), gainOf(gained));
  failing.add('progression_config');
  const { levels, inventory } = await openPhone(await server.connect(copyOf(storage)), uid);
  failing.clear();
  const shown: number[] = [];
  levels.progress.subscribe(({ level }) => shown.push(level));
  // The new phone doesn't know the rewards yet.
  await soon(inventory.states, { coins: coins + one.levels.levelRewardAt(1).coin });
  await soon(levels.progress, { level: 2, xp: 5 });
  expect(shown.slice(0, 2)).toEqual([1, 2]);
});

test('no reward is lost when the level table loads late', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  failing.add('progression_config');
  const { one } = await twoPhones();
  const done = one.levels.handleLevelUp(10);
  failing.clear();
  expect(await done).toBe(true);
  expect(one.inventory.inventory.coins).toBe(120);
});
