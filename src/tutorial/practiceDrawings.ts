import config from '../../assets/data/ftue_config.json';
import { fetchShippedDrawing } from '../data/drawings/fetchShippedDrawing';
import { shuffled } from '../random';
import type { GameDrawing } from '../records/DrawingData';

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

/** Fails when one of them can't be had. */
export function loadPracticeDrawings(files: readonly string[]): Promise<GameDrawing[]> {
  return Promise.all(files.map(fetchShippedDrawing));
}

/** One of Pencilo's own drawings, of another word than the player has drawn; undefined when there is none. */
export async function pickArtistDrawing(drawnWord: string): Promise<GameDrawing | undefined> {
  for (const file of shuffled(ftueConfig.artistDrawings, Math.random)) {
    const drawing = await fetchShippedDrawing(file);
    if (drawing.meta.word.word !== drawnWord) return drawing;
  }
  return undefined;
}
