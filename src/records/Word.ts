import { type Fields, optional, readInteger, readIntegers, readText, readTexts } from './fields';
import { decodeStoredEnum } from './storedEnum';

export const wordTypes = ['normal', 'special', 'dailySpecial'] as const;
export type WordType = (typeof wordTypes)[number];

/** Everything that goes through the difficulties does it in this order. */
export const wordDifficulties = ['easy', 'medium', 'hard'] as const;
export type WordDifficulty = (typeof wordDifficulties)[number];

/** One value for each difficulty, asked for in their order. */
export function byDifficulty<Value>(
  pick: (difficulty: WordDifficulty) => Value,
): Record<WordDifficulty, Value> {
  return { easy: pick('easy'), medium: pick('medium'), hard: pick('hard') };
}

/** What a drawing turn is about. */
export interface Word {
  /** Its number within its source; -1 for none. */
  readonly id: number;
  readonly categoryId: number;
  readonly categoryName: string;
  readonly word: string;
  readonly coinReward: number;
  readonly pointReward: number;
  readonly wordType: WordType;
  readonly difficulty: WordDifficulty;
  /** The pack it was taken from; -1 when it did not come from one. */
  readonly wordPack: number;
  readonly keywords?: readonly string[];
  /** ARGB colours that suit it. Never stored with the word. */
  readonly colors?: ReadonlySet<number>;
}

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

export type WordJson = {
  id: number;
  category_id: number;
  category_name: string;
  word: string;
  coin_reward: number;
  point_reward: number;
  word_type: WordType;
  difficulty: WordDifficulty;
  word_pack: number;
  keywords: string[] | null;
};

export function wordToJson(word: Word): WordJson {
  return {
    id: word.id,
    category_id: word.categoryId,
    category_name: word.categoryName,
    word: word.word,
    coin_reward: word.coinReward,
    point_reward: word.pointReward,
    word_type: word.wordType,
    difficulty: word.difficulty,
    word_pack: word.wordPack,
    keywords: word.keywords ? [...word.keywords] : null,
  };
}

/** Fails when a required key is missing or mistyped. */
export function wordFromJson(fields: Fields): Word {
  const colors = optional(fields, 'colors', readIntegers, undefined);
  return {
    id: readInteger(fields, 'id'),
    categoryId: readInteger(fields, 'category_id'),
    categoryName: readText(fields, 'category_name'),
    word: readText(fields, 'word'),
    coinReward: readInteger(fields, 'coin_reward'),
    pointReward: optional(fields, 'point_reward', readInteger, 0),
    wordType: decodeStoredEnum(wordTypes, fields.word_type),
    difficulty: decodeStoredEnum(wordDifficulties, fields.difficulty),
    wordPack: optional(fields, 'word_pack', readInteger, -1),
    keywords: optional(fields, 'keywords', readTexts, []),
    ...(colors && { colors: new Set(colors) }),
  };
}

const pointsByDifficulty: Readonly<Record<WordDifficulty, number>> = { easy: 5, medium: 10, hard: 15 };

/** What the word earns a group. */
export function wordRewardPoints(word: Word): number {
  if (word.pointReward > 0) return word.pointReward;
  return word.wordType === 'special' ? 10 : pointsByDifficulty[word.difficulty];
}
