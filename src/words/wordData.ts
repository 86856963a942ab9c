import {
  asFields,
  type Fields,
  optional,
  readInteger,
  readIntegers,
  readList,
  readMap,
  readText,
} from '../records/fields';
import { byDifficulty, type Word, type WordDifficulty } from '../records/Word';

/** One word of a pack, with the colours that suit it. */
export interface PackWord {
  readonly word: string;
  readonly colors: readonly number[];
}

/** All packs in order. Pack numbers start at 1. */
export type WordPacks = ReadonlyArray<readonly PackWord[]>;

/** Pack numbers for each difficulty. */
export type PackLists = Readonly<Record<WordDifficulty, readonly number[]>>;

/** Number of packs by which each difficulty is shifted. */
export type WordPackChange = Readonly<Record<WordDifficulty, number>>;

export type SpecialCategories = ReadonlyMap<string, Readonly<Record<WordDifficulty, readonly Word[]>>>;

/** Checks the words without copying them: there are over a thousand, and the player is waiting. */
function readPack(words: unknown): readonly PackWord[] {
  if (!Array.isArray(words)) throw new TypeError('A pack must be a list of words');
  for (const entry of words as Partial<PackWord>[]) {
    if (typeof entry?.word !== 'string' || !Array.isArray(entry.colors)) {
      throw new TypeError(`${JSON.stringify(entry)} is no word of a pack`);
    }
  }
  return words as PackWord[];
}

export function readWordPacks(root: unknown): WordPacks {
  return readList(asFields(root), 'packs').map(readPack);
}

function readPackLists(value: unknown): PackLists {
  const fields = asFields(value, 'packs');
  return byDifficulty((difficulty) => readIntegers(fields, difficulty));
}

/** Reads the packs that new players get, by the difficulties of their first ten counted drawings. */
export function readFtuePackConfig(root: unknown): ReadonlyMap<string, PackLists> {
  return new Map(Object.entries(asFields(root)).map(([key, value]) => [key, readPackLists(value)]));
}

/** Reads a range of packs for each level of a group. */
export function readGroupPackConfig(root: unknown): readonly PackLists[] {
  if (!Array.isArray(root)) throw new TypeError('The group packs must be a list');
  return root.map(readPackLists);
}

export function readPackChangeConfig(root: unknown): ReadonlyMap<string, WordPackChange> {
  return new Map(
    Object.entries(asFields(root)).map(([key, value]) => {
      const fields = asFields(value, key);
      return [key, byDifficulty((difficulty) => readInteger(fields, `${difficulty}_pack_change`))];
    }),
  );
}

/** Returns lists that are made when they are first read. */
function lazyLists<Item>(
  makers: Readonly<Record<WordDifficulty, () => readonly Item[]>>,
): Readonly<Record<WordDifficulty, readonly Item[]>> {
  const made: Partial<Record<WordDifficulty, readonly Item[]>> = {};
  const list = (difficulty: WordDifficulty) => {
    made[difficulty] ??= makers[difficulty]();
    return made[difficulty];
  };
  return {
    get easy() {
      return list('easy');
    },
    get medium() {
      return list('medium');
    },
    get hard() {
      return list('hard');
    },
  };
}

/**
 * Reads the special words and numbers them through the whole file. Categories without a name are left out. The words
 * are checked now, but converted only when they are needed: there are hundreds, and the player is waiting.
 */
export function readSpecialCategories(root: unknown): SpecialCategories {
  if (!Array.isArray(root)) throw new TypeError('The special words must be a list of categories');
  const categories = new Map<string, Readonly<Record<WordDifficulty, readonly Word[]>>>();
  let nextId = 1;
  for (const value of root) {
    const category = asFields(value, 'category');
    const categoryName = optional(category, 'name', readText, undefined);
    if (categoryName === undefined) continue;
    const lists = optional(category, 'word_list', readMap, {} as Fields);
    const makers = byDifficulty((difficulty) => {
      const list = optional(lists, difficulty, readMap, undefined);
      if (!list) return () => [];
      const words = readPack(list.words);
      const firstId = nextId;
      nextId += words.length;
      const shared = {
        categoryId: readInteger(category, 'id'),
        categoryName,
        wordType: 'special',
        coinReward: readInteger(list, 'coin_reward'),
        pointReward: optional(list, 'point_reward', readInteger, 10),
        difficulty,
        wordPack: -1,
      } as const;
      return () =>
        words.map(({ word, colors }, index) => ({
          ...shared,
          id: firstId + index,
          word: word.trim().toUpperCase(),
          colors: new Set(colors),
        }));
    });
    categories.set(categoryName, lazyLists<Word>(makers));
  }
  return categories;
}
