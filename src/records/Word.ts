import { readIntegers, readTexts } from './fields';
import {
  type Field,
  integer,
  legacy,
  oneOf,
  optional,
  type RecordOf,
  shape,
  storedAs,
  text,
  withDefault,
} from './shape';

const wordTypes = ['normal', 'special', 'dailySpecial'] as const;
export type WordType = (typeof wordTypes)[number];

/** In the order that is used everywhere. */
export const wordDifficulties = ['easy', 'medium', 'hard'] as const;
export type WordDifficulty = (typeof wordDifficulties)[number];

/** Calls `pick` for each difficulty in order, and returns the values by difficulty. */
export function byDifficulty<Value>(
  pick: (difficulty: WordDifficulty) => Value,
): Record<WordDifficulty, Value> {
  return { easy: pick('easy'), medium: pick('medium'), hard: pick('hard') };
}

const keywords: Field<readonly string[]> = { read: readTexts, write: (words) => [...words], itemField: text };
/** ARGB colours without duplicates. */
export const colorSet: Field<ReadonlySet<number>, readonly number[]> = {
  read: (fields, key) => new Set(readIntegers(fields, key)),
  write: (codes) => [...codes],
  itemField: integer,
};

/** The word of a drawing. */
export const wordShape = shape({
  /** Number within its pack or category; -1 for none. */
  id: integer,
  categoryId: storedAs('category_id', integer),
  categoryName: storedAs('category_name', text),
  word: text,
  coinReward: storedAs('coin_reward', integer),
  pointReward: storedAs('point_reward', withDefault(integer, 0)),
  wordType: storedAs('word_type', oneOf(wordTypes)),
  difficulty: oneOf(wordDifficulties),
  /** Number of its word pack; -1 if it comes from another source. */
  wordPack: storedAs('word_pack', withDefault(integer, -1)),
  keywords: { ...optional(keywords, null), read: withDefault(keywords, []).read },
  /** ARGB colours that suit the word. Never stored with it. */
  colors: legacy(colorSet),
});
export type Word = RecordOf<typeof wordShape>;
export const { read: wordFromJson, write: wordToJson } = wordShape;

export function newWord(): Word {
  return {
    id: -1,
    categoryId: -1,
    categoryName: '',
    word: '',
    coinReward: 0,
    pointReward: 0,
    wordType: 'normal',
    difficulty: 'easy',
    wordPack: -1,
    colors: new Set(),
  };
}

const pointsByDifficulty: Readonly<Record<WordDifficulty, number>> = { easy: 5, medium: 10, hard: 15 };

/** Returns the points that a group earns with the word. */
export function wordRewardPoints(word: Word): number {
  if (word.pointReward > 0) return word.pointReward;
  return word.wordType === 'special' ? 10 : pointsByDifficulty[word.difficulty];
}
