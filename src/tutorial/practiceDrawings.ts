import config from '../../assets/data/ftue_config.json';
import { fetchShippedDrawing } from '../data/drawings/fetchShippedDrawing';
import { shuffled } from '../random';
import type { GameDrawing } from '../records/DrawingData';

/** File names of the practice game's drawings, which are shipped with the game. */
export interface FtueConfig {
  /** Drawings of the words that the player can choose. They show how to draw the word. */
  readonly tutorialDrawings: readonly string[];
  /** Pencilo's own drawings, which the player guesses. */
  readonly artistDrawings: readonly string[];
}

export const ftueConfig: FtueConfig = {
  tutorialDrawings: config.tutorial_drawings,
  artistDrawings: config.pencilo_drawings,
};

/** Rejects if one of them can't be loaded. */
export function loadPracticeDrawings(files: readonly string[]): Promise<GameDrawing[]> {
  return Promise.all(files.map(fetchShippedDrawing));
}

/** Returns one of Pencilo's drawings with another word than the player has drawn. */
export async function pickArtistDrawing(drawnWord: string): Promise<GameDrawing | undefined> {
  for (const file of shuffled(ftueConfig.artistDrawings, Math.random)) {
    const drawing = await fetchShippedDrawing(file);
    if (drawing.meta.word.word !== drawnWord) return drawing;
  }
  return undefined;
}
