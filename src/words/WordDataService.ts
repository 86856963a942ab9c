import { pickOne } from '../random';
import type { Word, WordDifficulty } from '../records/Word';
import { loadOnce } from '../state/loadOnce';
import { tryUntilDone } from '../state/tryUntilDone';
import {
  type PackLists,
  type PackWord,
  readFtuePackConfig,
  readGroupPackConfig,
  readPackChangeConfig,
  readSpecialCategories,
  readWordPacks,
  type SpecialCategories,
  type WordPackChange,
  type WordPacks,
} from './wordData';

export type WordFile =
  'word_packs' | 'special_category_words' | 'pack_change_config' | 'ftue_pack_config' | 'group_pack_config';

/** Returns the parsed content of a word file. */
export type WordFileReader = (file: WordFile) => Promise<unknown>;

/** Loads the words that ship with the game. */
export class WordDataService {
  wordPacks: WordPacks = [];
  specialWordsByCategory: SpecialCategories = new Map();
  packChangeConfig: ReadonlyMap<string, WordPackChange> = new Map();
  ftuePackConfig: ReadonlyMap<string, PackLists> = new Map();
  groupPackConfig: readonly PackLists[] = [];

  constructor(private readonly readFile: WordFileReader) {}

  /** Loads everything once. Fails if a file doesn't arrive; the next call tries again. */
  readonly loadWordData = loadOnce(() => this.loadFiles());

  private async loadFiles(): Promise<void> {
    const load = async (file: WordFile, use: (value: unknown) => void) => use(await this.readFile(file));
    // A file that doesn't arrive is requested again with the next attempt, but one with mistakes stays as it is.
    const loadIfReadable = (file: WordFile, use: (value: unknown) => void) =>
      load(file, (value) => {
        try {
          use(value);
        } catch (error) {
          console.error(`${file} cannot be read`, error);
        }
      });
    await Promise.all([
      load('word_packs', (value) => {
        const packs = readWordPacks(value);
        if (!packs.some((pack) => pack.length > 0)) throw new Error('The word packs are empty');
        this.wordPacks = packs;
      }),
      loadIfReadable('special_category_words', (value) => {
        this.specialWordsByCategory = readSpecialCategories(value);
      }),
      loadIfReadable('ftue_pack_config', (value) => {
        this.ftuePackConfig = readFtuePackConfig(value);
      }),
      loadIfReadable('group_pack_config', (value) => {
        this.groupPackConfig = readGroupPackConfig(value);
      }),
    ]);
    // Not awaited, since it is only needed after ten drawings.
    const loadChanges = () =>
      loadIfReadable('pack_change_config', (value) => {
        this.packChangeConfig = readPackChangeConfig(value);
      });
    void tryUntilDone(loadChanges, () => true);
  }

  /** Returns an empty list if there is no such pack. */
  wordsOfPack(packNumber: number): readonly PackWord[] {
    return this.wordPacks[packNumber - 1] ?? [];
  }

  specialWordsOf(category: string, difficulty: WordDifficulty): readonly Word[] {
    return this.specialWordsByCategory.get(category)?.[difficulty] ?? [];
  }

  randomSpecialCategory(): string | undefined {
    return pickOne(Math.random, [...this.specialWordsByCategory.keys()]);
  }

  /** Returns one of the easiest words of a random category, or a word of a pack if the category is empty. */
  randomSpecialWord(): Word | undefined {
    const words = this.specialWordsByCategory.get(this.randomSpecialCategory() ?? '');
    const list = words && [words.easy, words.medium, words.hard].find((list) => list.length > 0);
    return list ? pickOne(Math.random, list) : this.randomPackWordAsSpecial();
  }

  randomPackWordAsSpecial(): Word | undefined {
    const filled = [...this.wordPacks.keys()].filter((index) => this.wordPacks[index]?.length);
    const wordPack = pickOne(Math.random, filled);
    const packWord =
      wordPack === undefined ? undefined : pickOne(Math.random, this.wordPacks[wordPack] ?? []);
    if (wordPack === undefined || !packWord) return undefined;
    return {
      id: 0,
      categoryId: 0,
      categoryName: 'Word Pack',
      wordType: 'normal',
      word: packWord.word,
      coinReward: 4,
      pointReward: 15,
      difficulty: 'hard',
      colors: new Set(packWord.colors),
      wordPack,
    };
  }

  /** Returns the colours that suit a word, since words are stored without them. */
  colorsOf({ word, categoryName, difficulty }: Word): ReadonlySet<number> | undefined {
    const special = this.specialWordsOf(categoryName, difficulty).find((known) => known.word === word);
    if (special) return special.colors;
    const packWord = this.wordPacks.flat().find((known) => known.word.toUpperCase() === word);
    return packWord && new Set(packWord.colors);
  }
}
