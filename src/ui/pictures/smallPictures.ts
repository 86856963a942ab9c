import { type FaceName, faceNames, smallAvatar } from './pictureSets.ts';

/** Share of an avatar that its face takes. The rest is margin. */
const faceShare = 0.8;

/**
 * Pictures that also come as bitmaps, each with the largest width in design pixels at which its bitmap is sharp. For
 * every SVG, browsers build a document and run its filters, which holds up a screen that shows twenty of them.
 */
export const smallPictures = {
  tab_games_icn: 45,
  tab_group_icn: 45,
  tab_events_icn: 45,
  tab_shop_icn: 45,
  'groups/streak_icn': 17,
  newhome_ban_random_img: 46,
  // Thirty frames with thousands of shapes.
  'films/inspiration/owl_idle_animation/insp_owl_idle_': 30 * 40,
  ...(Object.fromEntries(faceNames.map((name) => [`faces/${name}`, faceShare * smallAvatar])) as Record<
    `faces/${FaceName}`,
    number
  >),
};

export type SmallPicture = keyof typeof smallPictures;
