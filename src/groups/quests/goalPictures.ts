import type { Tier } from '../../records/enumerations';
import type { PictureName } from '../../ui/pictures/picture';

const chests: Partial<Record<Tier, string>> = { starter: 'diamond', unknown: 'bronze' };
export const chestOf = (tier: Tier) => `quest/${chests[tier] ?? tier}_chest_img` as PictureName;

export const trophyOf = (tier: Tier): PictureName =>
  tier === 'gold' || tier === 'silver' ? `groups/trophy_${tier}` : 'groups/trophy_bronze';
