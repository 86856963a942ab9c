import { type ShopPackPriceType, type ShopPackType, shopPackPriceTypes, shopPackTypes } from './enumerations';
import { type Fields, optional, readInteger, readIntegers, readMap, readNumber, readText } from './fields';
import { decodeStoredEnum } from './storedEnum';

export interface ShopPack {
  readonly id: string;
  /** Price in coins. */
  readonly price: number;
  readonly title: string;
  readonly image: string;
  readonly packType: ShopPackType;
  readonly priceType: ShopPackPriceType;
  readonly tagName?: string;
  readonly tagBkgImg?: string;
  /** 32-bit ARGB, in the order in which they are shown. */
  readonly colorCodes: readonly number[];
  /** Number of drawings that the pack adds to each of its colours. */
  readonly count: number;
  readonly unit: string;
}

/** A colour in the shop's catalogue. */
export interface CatalogColor {
  /** 32-bit ARGB. */
  readonly code: number;
  readonly name: string;
  /** Price in coins by the number of drawings. */
  readonly price: Readonly<Record<number, number>>;
}

export function readShopPack(fields: Fields): ShopPack {
  return {
    id: readText(fields, 'id'),
    price: readNumber(fields, 'price'),
    title: readText(fields, 'title'),
    image: readText(fields, 'image'),
    packType: decodeStoredEnum(shopPackTypes, fields.packType),
    priceType: decodeStoredEnum(shopPackPriceTypes, fields.priceType),
    tagName: optional(fields, 'tagName', readText, undefined),
    tagBkgImg: optional(fields, 'tagBkgImg', readText, undefined),
    colorCodes: readIntegers(fields, 'colorCodes'),
    count: readInteger(fields, 'count'),
    unit: readText(fields, 'unit'),
  };
}

export function readCatalogColor(fields: Fields): CatalogColor {
  const price = readMap(fields, 'price');
  return {
    code: readInteger(fields, 'code'),
    name: readText(fields, 'name'),
    price: Object.fromEntries(Object.keys(price).map((drawings) => [drawings, readInteger(price, drawings)])),
  };
}
