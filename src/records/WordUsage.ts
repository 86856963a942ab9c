import {
  boolean,
  integer,
  integers,
  maxLength,
  nested,
  type RecordOf,
  shape,
  texts,
  withDefault,
} from './shape';

const countsShape = shape({ easyCount: integer, mediumCount: integer, hardCount: integer });
export type WordCounts = RecordOf<typeof countsShape>;

const words = withDefault(texts, []);
const counts = withDefault(nested(countsShape), { easyCount: 0, mediumCount: 0, hardCount: 0 });

/**
 * Words that the player already had, so that the next ones are new. Fields missing in older records start with their
 * defaults.
 */
export const wordUsageShape = shape({
  displayedWords: words,
  displayedSpecialWords: words,
  displayedDailySpecialWords: maxLength(1000, words),
  drawnWords: words,
  guessedWords: words,
  easyPacks: withDefault(integers, [1, 2]),
  mediumPacks: withDefault(integers, [5, 6, 7]),
  hardPacks: withDefault(integers, [11, 12, 13]),
  usageProgression: counts,
  naturalProgression: counts,
  ftueMode: withDefault(boolean, true),
});
export type WordUsage = RecordOf<typeof wordUsageShape>;

/** Word usage of a new player. */
export const newWordUsage = wordUsageShape.read({});
