import type { Tier } from '../../records/enumerations';
import { type PictureName, picture } from './picture';

const boxes: Readonly<Record<Tier, PictureName>> = {
  bronze: 'guess_rush/mystery_box_small_1',
  silver: 'guess_rush/mystery_box_small_2',
  gold: 'guess_rush/mystery_box_small_3',
  starter: 'guess_rush/mystery_box_small_4',
  platinum: 'guess_rush/mystery_box_small_5',
  unknown: 'guess_rush/mystery_box_small_1',
};

/** The mystery box that a group quest of this tier is about. */
export const tierPicture = (tier: Tier): string => picture(boxes[tier]);
