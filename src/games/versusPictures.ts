import type { PictureName } from '../ui/pictures/picture';

/** Pictures of the versus screen, loaded in advance so that none is missing when it opens. */
export const versusPictures: readonly PictureName[] = [
  'background_flat',
  'battle_screen_bg',
  'battle_lets_scrawlix_title',
  'pencilo',
  'tab_games_icn',
];
