import type { InspirationAsset } from '../records/InspirationAsset';
import { picture } from '../ui/pictures/picture';

/** Returns the address of a picture to trace, or "" if its name is invalid. */
export const inspirationImageUrl = ({ name }: InspirationAsset): string =>
  /^[a-z0-9]+$/.test(name) ? picture(`inspiration/words/${name}`) : '';
