import { faceNames, rewardPictures, settingsIcons, smallAvatar } from './pictureSets.ts';

/** Share of an avatar that its face takes. The rest is margin. */
const faceShare = 0.8;

const allWith = <Name extends string>(width: number, names: readonly Name[]) =>
  Object.fromEntries(names.map((name) => [name, width])) as Record<Name, number>;

/**
 * Pictures that also come as bitmaps, each with the largest width in design pixels at which its bitmap is sharp. For
 * every SVG, browsers build a document and run its filters, which holds up a screen that shows twenty of them, and
 * takes up to half a megabyte for as long as the picture is held.
 */
export const smallPictures = {
  tab_games_icn: 45,
  tab_group_icn: 45,
  tab_events_icn: 45,
  tab_shop_icn: 45,
  'groups/streak_icn': 17,
  newhome_ban_random_img: 46,
  w2e_icn: 30,
  color_palette: 44,
  trash: 44,
  // For the browser's tab.
  ftue_pencilo_avatar: 20,
  // Thirty frames with thousands of shapes.
  'films/inspiration/owl_idle_animation/insp_owl_idle_': 30 * 40,
  ...allWith(
    faceShare * smallAvatar,
    faceNames.map((name) => `faces/${name}` as const),
  ),
  ...allWith(56, rewardPictures),
  tick_frame_18: 28,
  ...allWith(36, settingsIcons),
};

export type SmallPicture = keyof typeof smallPictures;
