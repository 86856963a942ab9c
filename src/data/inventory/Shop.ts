import { nowMillis } from '../../backend/clock';
import type { Documents } from '../../backend/Documents';
import { documentPath } from '../../records/documentPath';
import type { PlayerInventoryResult } from '../../records/enumerations';
import { purchaseShape } from '../../records/Purchase';
import type { ShopPack } from '../../records/ShopPack';
import { TrackingEvent } from '../../records/tracking';
import type { AppAnalytics } from '../../registry/contracts/AppAnalytics';
import type { InventoryService, WriteAlongside } from '../../registry/contracts/InventoryService';
import type { ShopPackService } from '../../registry/contracts/ShopPackService';
import type { ShopCatalog } from './ShopCatalog';

export interface ShopOptions {
  readonly playerId: string;
  readonly documents: Pick<Documents, 'newId'>;
  readonly catalog: ShopCatalog;
  readonly inventory: InventoryService;
  readonly analytics: Pick<AppAnalytics, 'logEvent'>;
}

/** Sells colours for coins. */
export class Shop implements ShopPackService {
  constructor(private readonly options: ShopOptions) {
    // Only preloads the catalogue; each user of it calls `loaded` again.
    options.catalog.loaded().catch((error) => console.error("The shop's offers could not be loaded", error));
  }

  loaded = () => this.options.catalog.loaded();
  get basicColorPacks() {
    return this.options.catalog.basicColorPacks;
  }
  get advancedColorPacks() {
    return this.options.catalog.advancedColorPacks;
  }
  get colors() {
    return this.options.catalog.colors;
  }
  colorInfo = (color: number) => this.options.catalog.colorInfo(color);
  colorPrice = (color: number, drawings: number) => this.options.catalog.colorPrice(color, drawings);
  recommendedBundlePrice = (colors: readonly number[]) => this.options.catalog.recommendedBundlePrice(colors);

  buyColors(
    colors: readonly number[],
    drawings: number,
    price: number,
    source: string,
    alongside?: WriteAlongside,
  ): PlayerInventoryResult {
    if (drawings <= 0 || colors.length === 0) return 'incorrectInput';
    const { inventory } = this.options;
    if (price > 0) {
      inventory.logCoinTransaction('spend', source, -price);
      this.logColorPurchase(colors, drawings, price);
    }
    const bought = colors.map((color) => ({ color, count: drawings }));
    return inventory.applyInventoryChange(-price, bought, undefined, alongside);
  }

  buyRecommendedColorBundle(colors: readonly number[]): PlayerInventoryResult {
    const price = this.recommendedBundlePrice(colors);
    if (price <= 0) return 'incorrectInput';
    return this.buyColors(colors, 1, price, 'recommended_color_bundle');
  }

  purchaseColorPack(pack: ShopPack): PlayerInventoryResult {
    const { documents, inventory, playerId } = this.options;
    if (pack.packType !== 'color' || pack.priceType !== 'coins') return 'error';
    const price = Math.trunc(pack.price);
    if (inventory.inventory.coins < price) return 'insufficientBalance';
    return this.buyColors(pack.colorCodes, pack.count, price, 'shop_colorpack', (batch) =>
      batch.set(
        documentPath('inventory/purchases', playerId, documents.newId()),
        purchaseShape.write({
          packId: pack.id,
          price: pack.price,
          packType: 'colors',
          purchaseTime: localIsoText(new Date(nowMillis())),
          success: true,
        }),
      ),
    );
  }

  private logColorPurchase(colors: readonly number[], count: number, price: number): void {
    const properties = { colors, colors_count: colors.length, type: 'coins', count, price };
    this.options.analytics.logEvent(TrackingEvent.colorPurchase, properties);
  }
}

/** Returns local time without a time zone, the stored format of purchases. */
function localIsoText(date: Date): string {
  const local = new Date(date.getTime() - date.getTimezoneOffset() * 60_000);
  return local.toISOString().slice(0, -1);
}
