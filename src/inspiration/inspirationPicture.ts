import type { InspirationAsset } from '../records/InspirationAsset';
import { picture } from '../ui/pictures/picture';

/** The address of a picture to trace; "" when its name is none. */
export const inspirationImageUrl = ({ name }: InspirationAsset): string =>
  /^[a-z0-9]+$/.test(name) ? picture(`inspiration/words/${name}`) : '';
