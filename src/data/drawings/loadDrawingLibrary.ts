import address from '../../../assets/data/generated/drawings.json?url';
import { type DrawingLibrary, openDrawingLibrary } from './DrawingLibrary';

let library: Promise<DrawingLibrary> | undefined;

/** Loads the game's own drawings once. After a failure, the next call tries again. */
export function loadDrawingLibrary(): Promise<DrawingLibrary> {
  library ??= fetchLibrary().catch((error) => {
    library = undefined;
    throw error;
  });
  return library;
}

async function fetchLibrary(): Promise<DrawingLibrary> {
  const response = await fetch(address);
  if (!response.ok) throw new Error(`The drawings could not be fetched: ${response.status}`);
  return openDrawingLibrary(await response.json());
}
