import { mkdirSync, writeFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { dirname, join } from 'node:path';
import { type SmallPicture, smallPictures } from '../../src/ui/pictures/smallPictures.ts';
import { readDrawing } from './filmStrip.ts';

/** Screen pixels of a design pixel on the sharpest phones and tablets. */
const density = 3.4;
/** In SVG, a unit has this density. */
const unitDensity = 72;

interface Painting {
  resize(width: number): Painting;
  webp(options: { quality: number; alphaQuality: number; effort: number }): Painting;
  toBuffer(): Promise<Buffer>;
}

/** Paints the bitmap of each small picture from its drawing in the folder. Returns their weight in bytes. */
export async function paintSmallPictures(folder: string): Promise<number> {
  // Loaded only when something has to be painted.
  const paint = createRequire(import.meta.url)('sharp') as (
    drawing: Buffer,
    options: { density: number },
  ) => Painting;
  const weights = await Promise.all(
    (Object.entries(smallPictures) as [SmallPicture, number][]).map(async ([name, width]) => {
      const drawing = readDrawing(folder, name);
      const own = Number(/<svg[^>]* width="([\d.]+)"/.exec(drawing)![1]);
      const pixels = Math.round(width * density);
      const bitmap = await paint(Buffer.from(drawing), { density: (unitDensity * pixels) / own })
        .resize(pixels)
        .webp({ quality: 75, alphaQuality: 80, effort: 6 })
        .toBuffer();
      const path = join(folder, 'small', `${name}.webp`);
      mkdirSync(dirname(path), { recursive: true });
      writeFileSync(path, bitmap);
      return bitmap.length;
    }),
  );
  return weights.reduce((sum, weight) => sum + weight, 0);
}
