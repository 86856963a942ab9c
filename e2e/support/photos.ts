import sharp from 'sharp';
import type { OpenGame } from './openGame';

const paint = (width: number, background: string) =>
  sharp({ create: { width, height: 400, channels: 4, background } });

/** Returns a photo, red above blue, whose pixels lie on their side: the camera was turned and has noted that. */
export async function turnedPhoto(): Promise<Buffer> {
  const right = { input: await paint(400, 'blue').png().toBuffer(), left: 400, top: 0 };
  return paint(800, 'red').composite([right]).withMetadata({ orientation: 6 }).jpeg().toBuffer();
}

export const clearPicture = (): Promise<Buffer> => paint(400, 'transparent').png().toBuffer();

/** Returns the colors of the player's stored photo, from top to bottom. */
export async function storedColors(game: OpenGame, playerId: string): Promise<string[]> {
  const [photo] = game.server.services.files.copyOf(playerId);
  if (!photo) return [];
  const picture = sharp(await (await fetch(new URL(photo.address, game.url))).arrayBuffer());
  const rows = picture.removeAlpha().resize(1, 4, { fit: 'fill', kernel: 'nearest' });
  const shades = Array.from(await rows.raw().toBuffer(), (value) => Math.round(value / 17).toString(16));
  return [0, 3, 6, 9].map((row) => `#${shades.slice(row, row + 3).join('')}`);
}
