import { existsSync, readFileSync } from 'node:fs';
import { type DrawingLibrary, openDrawingLibrary } from '../../src/data/drawings/DrawingLibrary';

const file = new URL('../../assets/data/generated/drawings.json', import.meta.url);
let library: DrawingLibrary | undefined;

/** Returns the drawings that come with the game. Reads them on first use, since some processes rarely need them. */
export function readDrawingLibrary(): DrawingLibrary {
  if (!existsSync(file)) throw new Error('The drawings have not been made yet: npm run assets');
  library ??= openDrawingLibrary(JSON.parse(readFileSync(file, 'utf8')));
  return library;
}
