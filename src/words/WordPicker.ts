import { pickIndex, pickOne, shuffled, weightedChoice } from '../random';
import { type DailySpecialPack, dailySpecialPackOf } from '../records/DailySpecialPack';
import { byDifficulty, type Word, type WordDifficulty, wordDifficulties } from '../records/Word';
import type { WordUsage } from '../records/WordUsage';
import { packsOf } from './packProgression';
import type { WordDataService } from './WordDataService';
import type { PackLists } from './wordData';
import { coinRewards, pointRewards } from './wordRewards';

/** Data of a player that decides which words they are offered. */
export interface Picker {
  readonly usage: WordUsage;
  readonly drawings: number;
  readonly level: number;
  readonly dailyPacks: readonly DailySpecialPack[];
  /** True if the player has drawn a daily special word today. */
  readonly drewDailyWordToday: boolean;
}

export type DifficultyWords = Readonly<Record<WordDifficulty, Word>>;

const beginnerDrawings = 5;
const beginnerPacks: PackLists = { easy: [1], medium: [2], hard: [4] };
const packWeights = { easy: [0.7, 0.3], medium: [0.5, 0.3, 0.2], hard: [0.5, 0.3, 0.2] } as const;
const usualRanges: PackLists = { easy: [1, 4], medium: [5, 9], hard: [10, 13] };
const specialOffers = 6;

/** Chooses words for one player. Texts are compared as they are, so upper and lower case matter. */
export class WordPicker {
  constructor(
    private readonly data: WordDataService,
    private readonly picker: Picker,
  ) {}

  pickGameWords(): DifficultyWords {
    const exclude: string[] = [];
    return byDifficulty((difficulty) => {
      const word = this.wordFromPack(difficulty, this.pickPackNumber(difficulty), exclude);
      exclude.push(word.word);
      return word;
    });
  }

  /**
   * Returns words for a group. They come from the packs of the group's level, or from the player's own packs if these
   * overlap.
   */
  pickLevelWords(level: number, recentWords: readonly string[]): DifficultyWords {
    const exclude = [...recentWords];
    const ranges = this.rangesForLevel(level);
    return byDifficulty((difficulty) => {
      const range = ranges[difficulty];
      const current = this.currentPackNumbers(difficulty);
      const pack =
        level !== 0 && !rangesOverlap(range, current)
          ? pickPackInRange(range, current)
          : this.pickPackNumber(difficulty);
      const word = this.wordFromPack(difficulty, pack, exclude);
      exclude.push(word.word);
      return word;
    });
  }

  private currentPackNumbers(difficulty: WordDifficulty): readonly number[] {
    const own = packsOf(this.picker.usage)[difficulty];
    const isBeginner = this.picker.drawings < beginnerDrawings || own.length === 0;
    return isBeginner ? beginnerPacks[difficulty] : own;
  }

  private pickPackNumber(difficulty: WordDifficulty): number {
    const packs = this.currentPackNumbers(difficulty);
    const weights = packWeights[difficulty];
    return weightedChoice(packs, weights.length === packs.length ? weights : [], Math.random);
  }

  private rangesForLevel(level: number): PackLists {
    const { groupPackConfig } = this.data;
    return groupPackConfig[Math.min(Math.max(level, 1), groupPackConfig.length) - 1] ?? usualRanges;
  }

  /** Returns a new word if there is one, else one that the player already had, but none twice in one offer. */
  private wordFromPack(difficulty: WordDifficulty, wanted: number, exclude: readonly string[]): Word {
    const wordPack = this.nearestFilledPack(wanted);
    const words = this.data.wordsOfPack(wordPack);
    const others = words.filter(({ word }) => !exclude.includes(word.toUpperCase()));
    const fresh = others.filter(({ word }) => this.isFreshWord(word.toUpperCase()));
    const picked = pickOne(Math.random, [fresh, others, words].find(({ length }) => length > 0) ?? []);
    if (!picked) throw new Error('There are no words to choose from');
    return {
      id: 0,
      categoryId: 0,
      categoryName: 'Word Pack',
      wordType: 'normal',
      word: picked.word.toUpperCase(),
      coinReward: coinRewards[difficulty],
      pointReward: pointRewards[difficulty],
      difficulty,
      colors: new Set(picked.colors),
      wordPack,
    };
  }

  /** Returns the closest pack that has words, normally the wanted one. */
  private nearestFilledPack(wanted: number): number {
    const filled = [...this.data.wordPacks.keys()].filter((index) => this.data.wordPacks[index]?.length);
    const distance = (index: number) => Math.abs(index + 1 - wanted);
    return (
      filled.reduce((best, index) => (distance(index) < distance(best) ? index : best), filled[0] ?? 0) + 1
    );
  }

  /** Returns whether the word was neither drawn nor guessed nor offered lately. */
  isFreshWord(text: string): boolean {
    const { usage } = this.picker;
    return ![
      usage.drawnWords,
      usage.guessedWords,
      usage.displayedWords,
      usage.displayedSpecialWords,
      usage.displayedDailySpecialWords,
    ].some((texts) => texts.includes(text));
  }

  /** Returns six words of special categories, mostly new ones, and adds their texts to `exclude`. */
  pickSpecialWordOffers(exclude: string[]): Word[] {
    const offers: Word[] = [];
    const take = (word: Word | undefined) => {
      if (!word) return;
      offers.push(word);
      exclude.push(word.word);
    };
    for (let pass = 0; pass < 3; pass += 1) {
      const category = this.data.randomSpecialCategory();
      if (category === undefined) break;
      for (let attempt = 0; attempt < 2; attempt += 1) {
        const difficulty = wordDifficulties[pickIndex(Math.random, wordDifficulties.length)]!;
        const isNew = ({ word }: Word) => this.isFreshWord(word) && !exclude.includes(word);
        take(this.data.specialWordsOf(category, difficulty).find(isNew));
      }
    }
    while (offers.length < specialOffers) {
      const word = this.pickFreshSpecialWord(exclude);
      if (!word) break;
      take(word);
    }
    return shuffled(offers, Math.random);
  }

  private pickFreshSpecialWord(exclude: readonly string[]): Word | undefined {
    for (let attempt = 0; attempt < 50; attempt += 1) {
      const word = this.data.randomSpecialWord();
      if (!word || (this.isFreshWord(word.word) && !exclude.includes(word.word))) return word;
    }
    return this.data.randomSpecialWord();
  }

  /**
   * Returns undefined for players up to level 2. Hard words are offered only after the day's first special word was
   * drawn.
   */
  pickDailySpecialWord(exclude: readonly string[]): Word | undefined {
    const { level, dailyPacks, drewDailyWordToday } = this.picker;
    const pack = dailySpecialPackOf(dailyPacks);
    if (level <= 2 || !pack) return undefined;
    const candidates = pack.words.filter(({ word, difficulty }) => {
      const text = word.toUpperCase();
      return (
        this.isFreshWord(text) && (drewDailyWordToday || difficulty !== 'hard') && !exclude.includes(text)
      );
    });
    const id = pickIndex(Math.random, candidates.length);
    const picked = candidates[id];
    return (
      picked && {
        id,
        categoryId: pack.categoryId,
        categoryName: pack.categoryName,
        wordType: 'dailySpecial',
        word: picked.word.toUpperCase(),
        coinReward: picked.coinReward,
        pointReward: picked.pointReward,
        difficulty: picked.difficulty,
        colors: picked.colors,
        wordPack: -1,
      }
    );
  }
}

/** Returns whether two ranges, each a list of ascending numbers, overlap. */
function rangesOverlap(a: readonly number[], b: readonly number[]): boolean {
  return a.length > 0 && b.length > 0 && a[0]! <= b.at(-1)! && b[0]! <= a.at(-1)!;
}

/** Picks a pack from the half of the range that is closer to the player's packs. */
function pickPackInRange(range: readonly number[], current: readonly number[]): number {
  const [first = 1] = range;
  const last = Math.max(range.at(-1) ?? first, first);
  const numbers = Array.from({ length: last - first + 1 }, (_, index) => first + index);
  const half = Math.floor(numbers.length / 2);
  const isBelow = (current.at(-1) ?? 0) < first;
  const options = isBelow ? numbers.slice(0, half) : numbers.slice(half);
  return weightedChoice(options.length > 0 ? options : numbers, [], Math.random);
}
