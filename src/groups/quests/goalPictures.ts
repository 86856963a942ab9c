import { type Tier, tiers } from '../../records/enumerations';
import type { PictureName, SequenceName } from '../../ui/pictures/picture';

/** Boxes are numbered from copper to pearl. */
const boxNumber = (tier: Tier): number => (tier === 'unknown' ? 0 : tiers.indexOf(tier)) + 1;

export const boxOf = (tier: Tier) => `guess_rush/mystery_box_small_${boxNumber(tier)}` as PictureName;
export const boxFilmOf = (tier: Tier) => `guess_rush/mystery_box_${boxNumber(tier)}_` as SequenceName;

const chests: Partial<Record<Tier, string>> = { starter: 'diamond', unknown: 'bronze' };
export const chestOf = (tier: Tier) => `quest/${chests[tier] ?? tier}_chest_img` as PictureName;

export const trophyOf = (tier: Tier): PictureName =>
  tier === 'gold' || tier === 'silver' ? `groups/trophy_${tier}` : 'groups/trophy_bronze';
