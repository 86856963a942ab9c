import { versusPictures } from '../games/versusPictures';
import type { FilmName, PictureName } from '../ui/pictures/picture';

/** Pictures of the practice game after its intro, in the order in which they appear. */
export const lessonPictures: readonly (PictureName | FilmName)[] = [
  ...versusPictures,
  'ftue_pencilo_avatar',
  'back_button',
  'pencil_icn',
  'eraser_icn',
  'undo',
  'ftue_hand',
  'congratulations',
  'ftue_badge',
  'game_over_tick',
  'groups/group_town',
  'pencilo',
  'films/pagepeel_',
  'groups/group_card_guess_icn',
  'empty_tile',
  'boost_hint_icn',
  'bravo',
  'ftue_globe_graphic',
  'ftue_globe_pulsate_ring',
];
