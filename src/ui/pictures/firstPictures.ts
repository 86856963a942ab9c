import type { PictureName } from './pictureNames.ts';

const wide = '(min-aspect-ratio: 47 / 100) and (orientation: portrait)';

/**
 * Images of the first screen, each with the media query of the windows that need it. The HTML page preloads them
 * before any script has run.
 */
export const firstPictures: Readonly<Partial<Record<PictureName, string>>> = {
  landing_wide: wide,
  landing_bg: `not all and ${wide}`,
  pencilo: 'all',
  scrawlix_logo_home: 'all',
  loading_img: 'all',
};
