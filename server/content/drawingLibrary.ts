import { existsSync, readFileSync } from 'node:fs';
import { type DrawingLibrary, openDrawingLibrary } from '../../src/data/drawings/DrawingLibrary';

const file = new URL('../../assets/data/generated/drawings.json', import.meta.url);

/** Undefined where the game's drawings have not been made yet. */
export function readDrawingLibrary(): DrawingLibrary | undefined {
  return existsSync(file) ? openDrawingLibrary(JSON.parse(readFileSync(file, 'utf8'))) : undefined;
}
