import { userInventoryPackTypes } from './enumerations';
import { readNumber } from './fields';
import { boolean, type Field, oneOf, shape, text } from './shape';

/** Coins as in the catalogue, where a price may have decimals. */
const price: Field<number> = { read: readNumber, write: (value) => value };

/** A pack that a player has bought. */
export const purchaseShape = shape({
  packId: text,
  price,
  packType: oneOf(userInventoryPackTypes),
  /** Local time without a time zone. */
  purchaseTime: text,
  success: boolean,
});
