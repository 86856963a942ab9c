import { type Boost, boostNames, boosts } from '../../../src/records/boosts.ts';
import type { BoostPicture } from '../../../src/ui/pictures/pictureNames.ts';
import { sticker } from '../kit/emoji.ts';
import { plate } from '../kit/shapes.ts';
import { art, down, framed } from '../kit/svg.ts';
import type { Recipe, Recipes } from './recipe.ts';

const stickers: Readonly<Record<Boost, string>> = { hint: 'light-bulb', bullseye: 'bullseye', bomb: 'bomb' };

function button(boost: Boost) {
  const { top, middle, bottom, edge } = boosts[boost].colors;
  return art(92, 46, plate(92, 46, down(top, middle, bottom), edge, { radius: 8, depth: 3 }), 'stretch');
}

/** A button for each boost, and its icon in two sizes. */
export const boostPictures = Object.fromEntries(
  boostNames.flatMap((boost): [BoostPicture, Recipe][] => [
    [`boost_${boost}_bg`, () => button(boost)],
    [`boost_${boost}_icn`, () => framed(sticker(stickers[boost]), 32)],
    [`shop_${boost}_icn_large`, () => framed(sticker(stickers[boost]), 70)],
  ]),
) as Recipes<BoostPicture>;
