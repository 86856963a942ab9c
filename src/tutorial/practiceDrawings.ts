import config from '../../assets/data/ftue_config.json';
import { fetchGameFile } from '../data/fetchGameFile';
import { shuffled } from '../random';
import { type GameDrawing, readGameDrawingMap } from '../records/DrawingData';

/** The files of the drawings that the practice game shows, as the game ships them. */
export interface FtueConfig {
  /** The player draws one of these words; the drawings show how. */
  readonly tutorialDrawings: readonly string[];
  /** Pencilo's own, to be guessed. */
  readonly artistDrawings: readonly string[];
}

export const ftueConfig: FtueConfig = {
  tutorialDrawings: config.tutorial_drawings,
  artistDrawings: config.pencilo_drawings,
};

const addresses = import.meta.glob<string>('../../assets/data/generated/ftue/*.json', {
  query: '?url',
  import: 'default',
  eager: true,
});

/** Milliseconds; each is 3 KB small, and a player waits for it. */
const longestFetch = 5000;

/** Fails when one of them can't be had. */
export function loadPracticeDrawings(files: readonly string[]): Promise<GameDrawing[]> {
  return Promise.all(files.map(loadDrawing));
}

async function loadDrawing(file: string): Promise<GameDrawing> {
  const address = addresses[`../../assets/data/${file}`];
  if (!address) throw new Error(`${file} is not part of this build`);
  const response = await fetchGameFile(address, longestFetch);
  return readGameDrawingMap(await response.json());
}

/** One of Pencilo's own drawings, of another word than the player has drawn; undefined when there is none. */
export async function pickArtistDrawing(drawnWord: string): Promise<GameDrawing | undefined> {
  for (const file of shuffled(ftueConfig.artistDrawings, Math.random)) {
    const drawing = await loadDrawing(file);
    if (drawing.meta.word.word !== drawnWord) return drawing;
  }
  return undefined;
}
