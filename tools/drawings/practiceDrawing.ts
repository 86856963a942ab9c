import { Timestamp } from '../../src/backend/Timestamp.ts';
import type { DrawingLibrary } from '../../src/data/drawings/DrawingLibrary.ts';
import { type GameDrawing, gameDrawingToMap } from '../../src/records/DrawingData.ts';
import { isoText } from '../../src/records/times.ts';
import { newWord } from '../../src/records/Word.ts';

/** Fixed time, so that every build gives the same file. */
const madeAt = new Timestamp(1_767_225_600, 0);

/** Returns a drawing of the library as if Pencilo had drawn it, in the format of stored games. */
export function practiceDrawing(library: DrawingLibrary, word: string): object {
  const found = library.drawing(word);
  if (!found) throw new Error(`The practice game needs a drawing of ${word}`);
  const { commands, canvasSize, drawingTime } = found;
  const drawing: GameDrawing = {
    version: 1,
    commands,
    id: `practice-${word.toLowerCase()}`,
    playerId: 'pencilo',
    gameId: '',
    canvasId: '',
    meta: {
      word: { ...newWord(), word, coinReward: 2, wordPack: 1 },
      canvasSize,
      createdAt: madeAt,
      endedAt: madeAt,
      drawingTime,
    },
  };
  const map = gameDrawingToMap(drawing);
  const time = isoText(madeAt);
  return { ...map, meta: { ...(map.meta as object), ct: time, et: time } };
}
