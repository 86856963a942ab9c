import type { StoredMap } from '../backend/Documents';
import { asFields, type Fields, optional, readInteger, readIntegers, readList, readText } from './fields';
import { decodeStoredEnum } from './storedEnum';
import { type WordDifficulty, wordDifficulties } from './Word';

export interface DailySpecialWord {
  readonly word: string;
  readonly colors: ReadonlySet<number>;
  readonly coinReward: number;
  readonly pointReward: number;
  readonly difficulty: WordDifficulty;
  /** Coins for taking it, once the day's free one is used. */
  readonly price: number;
}

/** Words that are published for one day. */
export interface DailySpecialPack {
  readonly id: string;
  /** `dailySpecialPackType` for the pack of the daily special word. */
  readonly categoryType: string;
  readonly categoryId: number;
  readonly categoryName: string;
  /** The day's key. */
  readonly date: string;
  readonly words: readonly DailySpecialWord[];
}

export const dailySpecialPackType = 'daily_special_pack';

/** A local day as year, month and day without separators. */
export function dayKeyText(time: Date): string {
  const twoDigits = (part: number) => String(part).padStart(2, '0');
  return `${time.getFullYear()}${twoDigits(time.getMonth() + 1)}${twoDigits(time.getDate())}`;
}

/** Strictly between local midnight and 24 hours later. */
export function isWithinToday(time: number, now: Date): boolean {
  const start = new Date(now.getFullYear(), now.getMonth(), now.getDate()).getTime();
  return start < time && time < start + 24 * 60 * 60 * 1000;
}

export function dailySpecialPackFromJson(fields: Fields): DailySpecialPack {
  return {
    id: readText(fields, 'id'),
    categoryType: readText(fields, 'category_type'),
    categoryId: readInteger(fields, 'category_id'),
    categoryName: readText(fields, 'category_name'),
    date: readText(fields, 'date'),
    words: optional(fields, 'words', readList, []).map((word) => dailySpecialWordFromJson(asFields(word))),
  };
}

export function dailySpecialWordFromJson(fields: Fields): DailySpecialWord {
  return {
    word: readText(fields, 'word'),
    colors: new Set(optional(fields, 'colors', readIntegers, [])),
    coinReward: optional(fields, 'coin_reward', readInteger, 0),
    pointReward: optional(fields, 'point_reward', readInteger, 0),
    difficulty: decodeStoredEnum(wordDifficulties, fields.difficulty ?? 'hard'),
    price: optional(fields, 'price', readInteger, 0),
  };
}

export function dailySpecialPackToJson(pack: DailySpecialPack): StoredMap {
  return {
    id: pack.id,
    category_type: pack.categoryType,
    category_id: pack.categoryId,
    category_name: pack.categoryName,
    date: pack.date,
    words: pack.words.map((word) => ({
      word: word.word,
      colors: [...word.colors],
      coin_reward: word.coinReward,
      point_reward: word.pointReward,
      difficulty: word.difficulty,
      price: word.price,
    })),
  };
}

/** The day's first pack of its kind, if one was published. */
export function dailySpecialPackOf(packs: readonly DailySpecialPack[]): DailySpecialPack | undefined {
  return packs.find((pack) => pack.categoryType === dailySpecialPackType);
}

export function findDailySpecialWord(
  pack: DailySpecialPack | undefined,
  text: string,
): DailySpecialWord | undefined {
  return pack?.words.find(({ word }) => word.toUpperCase() === text.toUpperCase());
}
