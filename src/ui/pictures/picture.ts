import { whenStill } from '../../state/waits';
import type { FilmName, PictureName, ReferencePicture } from './pictureNames.ts';
import { badgeIds } from './pictureSets.ts';

export type { FilmName, PictureName, ReferencePicture } from './pictureNames.ts';
export type { BadgeId, SequenceName } from './pictureSets.ts';

/** Set by the build: changes with any picture, so that browsers may keep pictures for ever. */
declare const __PICTURES_VERSION__: string | undefined;
const version = typeof __PICTURES_VERSION__ === 'undefined' ? 'dev' : __PICTURES_VERSION__;
const folder = `${import.meta.env.BASE_URL}built/pictures-${version}/`;

/** The address of a picture, for `src` and `url()`. */
export function picture(name: PictureName | FilmName | ReferencePicture): string {
  return `${folder}${name}.svg`;
}

/** A player's badge; an unknown or missing one shows as the newcomer's. */
export function badgePicture(badge: string | null | undefined): string {
  const id = badgeIds.find((known) => known === badge) ?? 'bdgNewbie';
  return picture(`badges/${id}`);
}

const held = new Map<string, HTMLImageElement>();

/**
 * Fetches and decodes pictures before they are shown. Resolves when all are there;
 * one that fails is left to the screen, which asks for it again. Browsers keep masks apart from images.
 */
export async function preloadPictures(
  names: readonly (PictureName | FilmName)[],
  use: 'image' | 'mask' = 'image',
): Promise<void> {
  await Promise.all(
    names.map(async (name) => {
      const address = picture(name);
      const key = `${use} ${address}`;
      if (held.has(key)) return;
      const image = new Image();
      if (use === 'mask') image.crossOrigin = 'anonymous';
      held.set(key, image);
      image.src = address;
      await image.decode().catch(() => held.delete(key));
    }),
  );
}

/** The same for later screens: all at once would hold up the one that is played on. */
export async function preloadOneByOne(
  names: readonly (PictureName | FilmName)[],
  { use, isWanted = () => true }: { use?: 'image' | 'mask'; isWanted?: () => boolean } = {},
): Promise<void> {
  for (const name of names) {
    await whenStill();
    if (!isWanted()) return;
    await preloadPictures([name], use);
  }
}
