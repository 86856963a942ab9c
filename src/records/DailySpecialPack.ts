import { twoDigits } from '../state/calendar';
import { day } from '../state/durations';
import { integer, listOf, oneOf, type RecordOf, shape, storedAs, text, withDefault } from './shape';
import { colorSet, wordDifficulties } from './Word';

const count = withDefault(integer, 0);

const dailySpecialWordShape = shape({
  word: text,
  colors: withDefault(colorSet, new Set()),
  coinReward: storedAs('coin_reward', count),
  pointReward: storedAs('point_reward', count),
  difficulty: withDefault(oneOf(wordDifficulties), 'hard'),
  /** Price in coins, once the day's free word is used. */
  price: count,
});
export type DailySpecialWord = RecordOf<typeof dailySpecialWordShape>;

/** Words that are published for one day. */
export const dailySpecialPackShape = shape({
  id: text,
  /** `dailySpecialPackType` if the pack has the daily special word. */
  categoryType: storedAs('category_type', text),
  categoryId: storedAs('category_id', integer),
  categoryName: storedAs('category_name', text),
  /** Day as in `dayKeyText`. */
  date: text,
  words: withDefault(listOf(dailySpecialWordShape), []),
});
export type DailySpecialPack = RecordOf<typeof dailySpecialPackShape>;

export const dailySpecialPackType = 'daily_special_pack';

/** Returns a local day as year, month and day without separators. */
export function dayKeyText(time: Date): string {
  return `${time.getFullYear()}${twoDigits(time.getMonth() + 1)}${twoDigits(time.getDate())}`;
}

/** Returns whether the time is between local midnight and 24 hours later, both excluded. */
export function isWithinToday(time: number, now: Date): boolean {
  const start = new Date(now.getFullYear(), now.getMonth(), now.getDate()).getTime();
  return start < time && time < start + day;
}

/** Returns the first pack with a daily special word, if there is one. */
export function dailySpecialPackOf(packs: readonly DailySpecialPack[]): DailySpecialPack | undefined {
  return packs.find((pack) => pack.categoryType === dailySpecialPackType);
}

export function findDailySpecialWord(
  pack: DailySpecialPack | undefined,
  text: string,
): DailySpecialWord | undefined {
  return pack?.words.find(({ word }) => word.toUpperCase() === text.toUpperCase());
}
