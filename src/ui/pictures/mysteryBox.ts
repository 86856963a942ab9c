import { type Tier, tiers } from '../../records/enumerations';
import type { PictureName, SequenceName } from './picture';

const best = 5;
const numbered = (number: number) => Math.min(Math.max(number, 1), best);

/** A closed box. Numbered from 1, copper, to 5, pearl. */
export const mysteryBox = (number: number) =>
  `guess_rush/mystery_box_small_${numbered(number)}` as PictureName;

/** The same box as it opens. */
export const mysteryBoxFilm = (number: number) =>
  `guess_rush/mystery_box_${numbered(number)}_` as SequenceName;

const numberOf = (tier: Tier) => (tier === 'unknown' ? 1 : tiers.indexOf(tier) + 1);

/** What a quest of this tier or a place in the race brings. */
export const boxOf = (tier: Tier) => mysteryBox(numberOf(tier));
export const boxFilmOf = (tier: Tier) => mysteryBoxFilm(numberOf(tier));
