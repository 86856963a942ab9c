import type { PlayerInventoryResult } from '../../records/enumerations';
import type { CatalogColor, ShopPack } from '../../records/ShopPack';
import { serviceKey } from '../Registry';

/** The colours and packs that players can buy with coins. */
export interface ShopPackService {
  /** Resolves when the catalog is loaded. Fails if it can't be read; the next call tries again. */
  loaded(): Promise<void>;
  readonly basicColorPacks: readonly ShopPack[];
  readonly advancedColorPacks: readonly ShopPack[];
  /** Colours by their 32-bit ARGB value. */
  readonly colors: ReadonlyMap<number, CatalogColor>;

  /** Never returns undefined: a colour that the shop doesn't know has its code as its name, and no prices. */
  colorInfo(color: number): CatalogColor;
  colorPrice(color: number, drawings: number): number;
  /** Returns the price of one drawing with each colour, which is lower than for single colours. */
  recommendedBundlePrice(colors: readonly number[]): number;
  buyColors(
    colors: readonly number[],
    drawings: number,
    price: number,
    source: string,
  ): PlayerInventoryResult;
  buyRecommendedColorBundle(colors: readonly number[]): PlayerInventoryResult;
  purchaseColorPack(pack: ShopPack): PlayerInventoryResult;
}
export const ShopPackService = serviceKey<ShopPackService>('ShopPackService');
