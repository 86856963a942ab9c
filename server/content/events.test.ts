import { expect, test } from 'vitest';
import refused from '../../assets/data/profane_words.json' with { type: 'json' };
import { fitsBoard } from '../../src/guessing/board/TileBoard';
import { drawingToMap, readEventDrawingMap } from '../../src/records/DrawingData';
import { eventShape, riddleGap } from '../../src/records/events/EventRecord';
import { readDrawingLibrary } from './drawingLibrary';
import { eventOfWeek } from './events';

const library = readDrawingLibrary();
/** Only compares whole words, since a name may contain a shorter word. */
const words = (text: string) => ` ${text.toLowerCase().replace(/[^a-z0-9]+/g, ' ')} `;

test('every level of ten weeks can be guessed in its time', () => {
  const seen = new Set<string>();
  for (let week = 3000; week < 3010; week++) {
    const { event, drawings } = eventOfWeek(week, library);
    expect(eventShape.read(eventShape.write(event))).toMatchObject({ id: event.id });
    for (const [index, { marks, timeout, idiom }] of event.data.levels.entries()) {
      const drawing = readEventDrawingMap(drawingToMap(drawings[index]!));
      const { word } = drawing.meta.word;
      expect([word, fitsBoard(word), /^[A-Z]+$/.test(word), seen.has(word)]).toEqual([
        word,
        true,
        true,
        false,
      ]);
      seen.add(word);
      const [three, two, one] = marks as [number, number, number];
      expect(timeout > three && three > two && two > one && one > 0, `${word}: ${marks} of ${timeout}`).toBe(
        true,
      );
      // The drawing must be complete before the last token is lost.
      expect(1 + drawing.meta.drawingTime! / 2000, word).toBeLessThan(timeout - one);
      expect(idiom !== undefined, word).toBe(event.type === 'guessIdioms');
      if (!idiom) continue;
      const parts = idiom.split(riddleGap);
      expect(parts, word).toHaveLength(2);
      expect(words(parts.join(' ')), word).not.toContain(` ${word.toLowerCase()}`);
      expect(
        refused.filter((entry) => words(idiom).includes(` ${entry} `)),
        word,
      ).toEqual([]);
    }
  }
  expect(seen.size).toBe(150);
});
