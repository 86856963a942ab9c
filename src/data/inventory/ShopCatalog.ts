import { boosts } from '../../records/boosts';
import { asFields, readList, readMap } from '../../records/fields';
import { type PlayerInventory, unlimitedCount } from '../../records/PlayerInventory';
import { powerupCounts } from '../../records/PowerupCounts';
import { type CatalogColor, readCatalogColor, readShopPack, type ShopPack } from '../../records/ShopPack';
import { loadOnce } from '../../state/loadOnce';
import type { ReadDataFile } from '../readDataFile';

const fallbackPrice = 5;
const bundleShare = 0.75;

export class ShopCatalog {
  basicColorPacks: readonly ShopPack[] = [];
  advancedColorPacks: readonly ShopPack[] = [];
  colors: ReadonlyMap<number, CatalogColor> = new Map();

  constructor(private readonly readFile: ReadDataFile) {}

  readonly loaded = loadOnce(async () => {
    const [packs, colors] = await Promise.all([this.readFile('shop_packs'), this.readFile('colors')]);
    const lists = readMap(asFields(packs), 'color_packs');
    const readPacks = (list: string) => readList(lists, list).map((pack) => readShopPack(asFields(pack)));
    const [basic, advanced] = [readPacks('basic'), readPacks('advanced')];
    this.colors = readColors(asFields(colors));
    this.basicColorPacks = basic;
    this.advancedColorPacks = advanced;
  });

  colorInfo(color: number): CatalogColor {
    return this.colors.get(color) ?? { code: color, name: `0x${color.toString(16)}`, price: {} };
  }

  colorPrice(color: number, drawings: number): number {
    return this.colorInfo(color).price[drawings] ?? fallbackPrice;
  }

  recommendedBundlePrice(colors: readonly number[]): number {
    const single = colors.reduce((sum, color) => sum + this.colorPrice(color, 1), 0);
    return Math.trunc(single * bundleShare);
  }
}

function readColors(file: ReturnType<typeof asFields>): Map<number, CatalogColor> {
  const colors = new Map<number, CatalogColor>();
  for (const name of Object.keys(file)) {
    const color = readCatalogColor(readMap(file, name));
    const known = colors.get(color.code);
    if (known) console.warn(`duplicate color code ${color.code} for names 1. ${known.name}, 2. ${name}`);
    colors.set(color.code, color);
  }
  return colors;
}

/** Returns what a new player starts with. The palette is the first basic pack, without a limit of drawings. */
export async function defaultPlayerInventory(catalog: ShopCatalog): Promise<PlayerInventory> {
  await catalog.loaded();
  const palette = catalog.basicColorPacks[0]?.colorCodes ?? [];
  return {
    coins: 100,
    colors: palette.map((color) => ({ color, count: unlimitedCount })),
    powerups: powerupCounts((boost) => boosts[boost].atFirst),
  };
}
