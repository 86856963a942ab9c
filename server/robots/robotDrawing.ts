import { Timestamp } from '../../src/backend/Timestamp';
import type { DrawingLibrary } from '../../src/data/drawings/DrawingLibrary';
import { pickOne, type Random } from '../../src/random';
import type { DrawingData } from '../../src/records/DrawingData';
import type { Word, WordDifficulty } from '../../src/records/Word';
import { difficultyOf, robotWord } from './robotWords';

/** Returns a finished drawing from the library. `newSheet` creates the empty drawing for its word. */
export function drawFromLibrary<Drawing extends DrawingData>(
  library: DrawingLibrary,
  difficulty: WordDifficulty,
  random: Random,
  endedAt: Timestamp,
  newSheet: (word: Word) => Drawing,
): Drawing {
  const words = library.words().filter((word) => difficultyOf(word) === difficulty);
  const picked = library.drawing(pickOne(random, words) ?? '');
  if (!picked) throw new Error('The robots have nothing to draw');
  const { word, canvasSize, commands, drawingTime } = picked;
  const sheet = newSheet({ ...robotWord(difficulty), word });
  const createdAt = Timestamp.fromMillis(endedAt.toMillis() - drawingTime);
  return { ...sheet, commands, meta: { ...sheet.meta, canvasSize, createdAt, endedAt, drawingTime } };
}
