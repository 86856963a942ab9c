import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { filmNames, frameNames, sequenceOf } from '../../src/ui/pictures/pictureNames.ts';

/** Returns a picture from the folder of drawings; a film with all its frames. */
export function readDrawing(folder: string, name: string): string {
  const read = (name: string) => readFileSync(join(folder, `${name}.svg`), 'utf8');
  const film = filmNames.find((film) => film === name);
  return film ? filmStrip(frameNames(sequenceOf(film)).map(read)) : read(name);
}

/**
 * Joins all frames of a sequence side by side in one picture: browsers keep a small document for every SVG that they
 * show, and a celebration of forty of them stutters.
 */
function filmStrip(frames: readonly string[]): string {
  const [, width, height] = /<svg[^>]* width="([\d.]+)" height="([\d.]+)"/.exec(frames[0] ?? '')!;
  const placed = frames.map((frame, index) =>
    frame
      .replace(/^<svg xmlns="[^"]+"/, `<svg x="${index * Number(width)}"`)
      // Ids must be unique in the whole strip.
      .replace(/( id="|url\(#|href="#)/g, `$1f${index}`),
  );
  const whole = Number(width) * frames.length;
  return (
    `<svg xmlns="http://www.w3.org/2000/svg" width="${whole}" height="${height}"` +
    ` viewBox="0 0 ${whole} ${height}" preserveAspectRatio="none">${placed.join('')}</svg>`
  );
}
