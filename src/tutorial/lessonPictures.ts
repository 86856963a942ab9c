import { versusPictures } from '../games/versusPictures';
import type { PictureName } from '../ui/pictures/picture';

/** What the first game shows after its intro, in this order. */
export const lessonPictures: readonly PictureName[] = [
  ...versusPictures,
  'ftue_pencilo_avatar',
  'ftue_bubble_3',
  'back_button',
  'ftue_bubble_2',
  'pencil_icn',
  'color_palette',
  'eraser_icn',
  'undo',
  'trash',
  'ftue_bubble_4',
  'ftue_hand',
  'ftue_bubble_8',
  'ftue_bubble_6',
  'congratulations',
  'ftue_badge',
  'game_over_tick',
  'groups/group_town',
  'pencilo',
  'groups/group_card_guess_icn',
  'empty_tile',
  'ftue_bubble_7',
  'boost_hint_icn',
  'bravo',
  'ftue_globe_graphic',
  'ftue_globe_pulsate_ring',
  'ftue_bubble_new',
];
