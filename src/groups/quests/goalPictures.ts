import type { Tier } from '../../records/enumerations';
import type { PictureName } from '../../ui/pictures/picture';

const chests: Partial<Record<Tier, string>> = { starter: 'diamond', unknown: 'bronze' };
export const chestOf = (tier: Tier) => `quest/${chests[tier] ?? tier}_chest_img` as PictureName;

export const trophyOf = (tier: Tier): PictureName =>
  tier === 'gold' || tier === 'silver' ? `groups/trophy_${tier}` : 'groups/trophy_bronze';

/** Pictures that the pages of a quest and of a race open with. */
export const goalPagePictures: readonly PictureName[] = [
  'quest/quest_bg',
  'quest/group_quest_title',
  'groups/leaderboard_bg',
  'groups/group_leaderboard_title',
  ...(['1st', '2nd', '3rd'] as const).flatMap((place): PictureName[] => [
    `groups/leaderboard_${place}_base`,
    `groups/leaderboard_${place}_ribbon`,
    `quest/card_stand_${place}`,
  ]),
  ...(['gold', 'silver', 'bronze'] as const).map(trophyOf),
  'quest/top_contributor_icn',
];
