import type { PlayerInventoryResult } from '../../records/enumerations';
import type { CatalogColor, ShopPack } from '../../records/ShopPack';
import { serviceKey } from '../Registry';

/** The colours and packs that coins can buy. */
export interface ShopPackService {
  /** Resolves when everything below is there; fails when it can't be read, and tries again when asked again. */
  loaded(): Promise<void>;
  readonly basicColorPacks: readonly ShopPack[];
  readonly advancedColorPacks: readonly ShopPack[];
  /** By 32-bit ARGB. */
  readonly colors: ReadonlyMap<number, CatalogColor>;

  /** Never absent; a colour that the shop doesn't know is named by its code and has no prices. */
  colorInfo(color: number): CatalogColor;
  colorPrice(color: number, drawings: number): number;
  /** One drawing with each, cheaper than one by one. */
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
