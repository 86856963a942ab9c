import { BackendError } from '../../backend/BackendError';
import { type GameDrawing, readGameDrawingMap } from '../../records/DrawingData';
import { fetchGameFile } from '../fetchGameFile';

const addresses = import.meta.glob<string>('../../../assets/data/generated/ftue/*.json', {
  query: '?url',
  import: 'default',
  eager: true,
});

/** Loads a drawing that comes with the game, by its path below `assets/data`. */
export async function fetchShippedDrawing(file: string): Promise<GameDrawing> {
  const address = addresses[`../../../assets/data/${file}`];
  if (!address) throw new Error(`${file} is not part of this build`);
  try {
    const response = await fetchGameFile(address);
    return readGameDrawingMap(await response.json());
  } catch (error) {
    // Views try again after this error.
    throw new BackendError('unavailable', `${file} could not be loaded`, error);
  }
}
