import type { PictureName } from '../ui/pictures/picture';

/** What the versus screen shows: fetched beforehand, so that it is whole from its first moment. */
export const versusPictures: readonly PictureName[] = [
  'background_flat',
  'battle_screen_bg',
  'battle_lets_scrawlix_title',
  'pencilo',
  'tab_games_icn',
];
