import { type Tier, tiers } from '../../records/enumerations';
import type { PictureName, SequenceName } from './picture';

const best = 5;
const numbered = (number: number) => Math.min(Math.max(number, 1), best);

/** A closed box. Boxes are numbered from 1 (copper) to 5 (pearl). */
export const mysteryBox = (number: number) =>
  `guess_rush/mystery_box_small_${numbered(number)}` as PictureName;

/** The frames of a box that opens. */
export const mysteryBoxFilm = (number: number) =>
  `guess_rush/mystery_box_${numbered(number)}_` as SequenceName;

const numberOf = (tier: Tier) => (tier === 'unknown' ? 1 : tiers.indexOf(tier) + 1);

/** The box for a quest of this tier, or for a rank in the race. */
export const boxOf = (tier: Tier) => mysteryBox(numberOf(tier));
export const boxFilmOf = (tier: Tier) => mysteryBoxFilm(numberOf(tier));
