import { Subject } from 'rxjs';
import { expect, it } from 'vitest';
import { startTestServer } from '../../server/testing/testServer';
import { openTestEconomy } from '../data/inventory/openTestEconomy';
import { readPlayerInventory } from '../records/PlayerInventory';
import type { ShopPack } from '../records/ShopPack';
import { AdService } from '../registry/contracts/AdService';
import { type AppEvent, AppEventBus } from '../registry/contracts/AppEventBus';
import { ShopPackService } from '../registry/contracts/ShopPackService';
import { closePlayerScope, openPlayerScope } from '../registry/services';
import { noAds } from '../services/ads/noAds';
import { ColorPurchaseBloc } from './palette/ColorPurchaseBloc';
import { ShopBloc } from './shop/ShopBloc';

it('packs and colors cost what the player has read, and are bought once however often the player taps', async () => {
  const server = await startTestServer();
  const backend = await server.connect();
  const { uid } = await backend.accounts.signInAnonymously();
  const { shop, inventory, players } = await openTestEconomy(backend, uid);
  await players.creation.createPlayerFromDisplayName('', '');
  await expect.poll(() => inventory.inventory.coins).toBe(100);
  const scope = openPlayerScope();
  scope.register(ShopPackService, shop);
  scope.register(AdService, noAds);
  const events = scope.register(AppEventBus, new Subject<AppEvent>());
  const [, pack, { colorCodes }] = shop.basicColorPacks as [ShopPack, ShopPack, ShopPack];
  const [color, ...others] = colorCodes as [number, ...number[]];

  const visit = new ShopBloc();
  for (let tap = 0; tap < 2; tap++) visit.add({ type: 'BuyShopPackEvent', pack });
  events.next({ type: 'InventoryRefusedEvent' });
  expect(visit.state.addedPackIds).toEqual([]);

  const sheet = new ColorPurchaseBloc(colorCodes, 'CAT');
  sheet.add({ type: 'BuyColorEvent', color, drawings: 3 });
  for (let tap = 0; tap < 2; tap++) sheet.add({ type: 'BuyAllRecommendedColorsEvent', colors: others });

  const { coins, colors } = readPlayerInventory((await backend.documents.get(['inventory', uid])).data);
  expect(coins).toBe(100 - pack.price - shop.colorPrice(color, 3) - shop.recommendedBundlePrice(others));
  expect(colors.slice(10).map(({ count }) => count)).toEqual([
    ...pack.colorCodes.map(() => pack.count),
    3,
    ...others.map(() => 1),
  ]);
  closePlayerScope();
  await server.close();
});
