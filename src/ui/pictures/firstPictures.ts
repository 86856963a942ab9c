import type { PictureName } from './pictureNames.ts';

const wide = '(min-aspect-ratio: 1 / 2) and (orientation: portrait)';

/** What the first screen shows, and in which windows. The page asks for it without waiting for the script. */
export const firstPictures: Readonly<Partial<Record<PictureName, string>>> = {
  landing_wide: wide,
  landing_bg: `not all and ${wide}`,
  pencilo: 'all',
  scrawlix_logo_home: 'all',
  loading_img: 'all',
};
