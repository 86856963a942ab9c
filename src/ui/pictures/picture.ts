import { whenStill } from '../../state/waits';
import type { FilmName, PictureName, ReferencePicture } from './pictureNames.ts';
import { badgeIds } from './pictureSets.ts';
import type { SmallPicture } from './smallPictures.ts';

export type { FilmName, PictureName, ReferencePicture } from './pictureNames.ts';
export type { BadgeId, SequenceName } from './pictureSets.ts';
export type { SmallPicture } from './smallPictures.ts';

/** Set by the build. Changes with any picture, so that browsers may cache pictures for ever. */
declare const __PICTURES_VERSION__: string | undefined;
const version = typeof __PICTURES_VERSION__ === 'undefined' ? 'dev' : __PICTURES_VERSION__;
const folder = `${import.meta.env.BASE_URL}built/pictures-${version}/`;

/** Returns the URL of a picture. */
export function picture(name: PictureName | FilmName | ReferencePicture): string {
  return `${folder}${name}.svg`;
}

/** Returns the URL of a picture's bitmap, for places no wider than `smallPictures` says. */
export function smallPicture(name: SmallPicture): string {
  return `${folder}small/${name}.webp`;
}

/** Returns the picture of a player's badge. Unknown and missing badges show as the newcomer's. */
export const badgeName = (badge: string | null | undefined) =>
  `badges/${badgeIds.find((known) => known === badge) ?? 'bdgNewbie'}` as const;

/** Returns the URL of a player's badge. */
export const badgePicture = (badge: string | null | undefined): string => picture(badgeName(badge));

interface HeldPicture {
  /** Browsers forget pictures that no element holds. */
  readonly image: HTMLImageElement;
  readonly ready: Promise<unknown>;
}

const held = new Map<string, HeldPicture>();

const decoded = (image: HTMLImageElement): Promise<unknown> => image.decode();
const loaded = (image: HTMLImageElement): Promise<unknown> =>
  new Promise((resolve, reject) => {
    image.onload = resolve;
    image.onerror = reject;
  });

async function preload(address: string, use: 'image' | 'mask' = 'image', readiness = decoded): Promise<void> {
  const key = `${use} ${address}`;
  let picture = held.get(key);
  if (!picture) {
    const image = new Image();
    if (use === 'mask') image.crossOrigin = 'anonymous';
    image.src = address;
    picture = { image, ready: readiness(image).catch(() => held.delete(key)) };
    held.set(key, picture);
  }
  await picture.ready;
}

/**
 * Loads and decodes pictures before they are shown. Resolves when done, even if some have failed: the screen that
 * shows those loads them again. Pictures used as CSS masks need `use: 'mask'`, since browsers cache them separately.
 */
export async function preloadPictures(
  names: readonly (PictureName | FilmName)[],
  use: 'image' | 'mask' = 'image',
): Promise<void> {
  await Promise.all(names.map((name) => preload(picture(name), use)));
}

/** Does the same for the bitmap of a picture. */
export const preloadSmallPicture = (name: SmallPicture): Promise<void> => preload(smallPicture(name));

/** Only loads bitmaps. Icons are decoded fast enough when they are shown, and take a tenth of the memory until then. */
export async function loadSmallPictures(names: readonly SmallPicture[]): Promise<void> {
  await Promise.all(names.map((name) => preload(smallPicture(name), 'image', loaded)));
}

/** Loads pictures into the browser's cache: then they also appear without a connection, and take no memory until then. */
export async function cachePictures(names: readonly PictureName[]): Promise<void> {
  const load = async (name: PictureName) => (await fetch(picture(name))).blob();
  await Promise.allSettled(names.map(load));
}

interface InTurnOptions {
  readonly use?: 'image' | 'mask';
  /** A slow phone takes 20 ms for each picture, and paints nothing in between if many arrive together. */
  readonly atATime?: number;
  readonly isWanted?: () => boolean;
}

/** Preloads pictures for later screens, a few at a time while nothing moves, so that the current one doesn't stutter. */
export async function preloadInTurn(
  names: readonly (PictureName | FilmName)[],
  { use, atATime = 1, isWanted = () => true }: InTurnOptions = {},
): Promise<void> {
  for (let first = 0; first < names.length; first += atATime) {
    await whenStill();
    if (!isWanted()) return;
    await preloadPictures(names.slice(first, first + atATime), use);
  }
}
