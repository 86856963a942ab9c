import { existsSync, readFileSync } from 'node:fs';
import { type DrawingLibrary, openDrawingLibrary } from '../../src/data/drawings/DrawingLibrary';

const file = new URL('../../assets/data/generated/drawings.json', import.meta.url);

export function readDrawingLibrary(): DrawingLibrary {
  if (!existsSync(file)) throw new Error('The drawings have not been made yet: npm run assets');
  return openDrawingLibrary(JSON.parse(readFileSync(file, 'utf8')));
}

/** Reads the drawings on first use, for processes that rarely need them. */
export function lazyDrawingLibrary(): DrawingLibrary {
  let library: DrawingLibrary | undefined;
  const open = () => {
    library ??= readDrawingLibrary();
    return library;
  };
  return { words: () => open().words(), drawing: (word) => open().drawing(word) };
}
