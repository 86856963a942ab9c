import { Timestamp } from '../../src/backend/Timestamp';
import { seededRandom, shuffled } from '../../src/random';
import type { DrawingData } from '../../src/records/DrawingData';
import type { Word, WordDifficulty } from '../../src/records/Word';
import { readDrawingLibrary } from '../content/drawingLibrary';
import { difficultyOf, robotWord } from './robotWords';

/**
 * Returns the next word that a robot draws for a player or group. Each gets the words in an order of its own, so that
 * none comes again soon. `count` is the number of drawings that they have had.
 */
export function nextWord(difficulty: WordDifficulty, guesserId: string, count: number): string {
  const seed = [...guesserId].reduce((sum, letter) => Math.imul(31, sum) + letter.charCodeAt(0), 0);
  const words = readDrawingLibrary()
    .words()
    .filter((word) => difficultyOf(word) === difficulty);
  return shuffled(words, seededRandom(seed))[count % words.length] ?? '';
}

/** Returns a finished drawing from the library. `newSheet` creates the empty drawing for its word. */
export function drawFromLibrary<Drawing extends DrawingData>(
  word: string,
  endedAt: Timestamp,
  newSheet: (word: Word) => Drawing,
): Drawing {
  const [picked, difficulty] = [readDrawingLibrary().drawing(word), difficultyOf(word)];
  if (!picked || !difficulty) throw new Error(`The robots can't draw "${word}"`);
  const { canvasSize, commands, drawingTime } = picked;
  const sheet = newSheet({ ...robotWord(difficulty), word });
  const createdAt = Timestamp.fromMillis(endedAt.toMillis() - drawingTime);
  return { ...sheet, commands, meta: { ...sheet.meta, canvasSize, createdAt, endedAt, drawingTime } };
}
