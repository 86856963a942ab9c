import { type GameDrawing, readGameDrawingMap } from '../../records/DrawingData';
import { fetchGameFile } from '../fetchGameFile';

const addresses = import.meta.glob<string>('../../../assets/data/generated/ftue/*.json', {
  query: '?url',
  import: 'default',
  eager: true,
});

/** Milliseconds; each is 3 KB small, and a player waits for it. */
const fetchTimeout = 5000;

/** A drawing that comes with the game, by its file below `assets/data`; fails when it can't be had. */
export async function fetchShippedDrawing(file: string): Promise<GameDrawing> {
  const address = addresses[`../../../assets/data/${file}`];
  if (!address) throw new Error(`${file} is not part of this build`);
  const response = await fetchGameFile(address, fetchTimeout);
  return readGameDrawingMap(await response.json());
}
