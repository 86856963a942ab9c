import themes from '../../assets/data/daily_themes.json' with { type: 'json' };
import type { WriteMap } from '../../src/backend/Documents';
import { dailySpecialPackShape, dailySpecialPackType } from '../../src/records/DailySpecialPack';
import { decodeStoredEnum } from '../../src/records/storedEnum';
import { wordDifficulties } from '../../src/records/Word';
import { day } from '../../src/state/durations';

/**
 * Rewards and prices of daily words. They earn more than other special words. One per day is free; the others cost a
 * little more than they earn.
 */
const terms = {
  easy: { coinReward: 8, pointReward: 15, price: 10 },
  medium: { coinReward: 12, pointReward: 20, price: 15 },
  hard: { coinReward: 16, pointReward: 25, price: 20 },
};

/**
 * Returns the document with the special words of a day. Themes rotate, so that neighbouring days differ and a theme
 * returns on another weekday. The key is a local date such as "20250131".
 */
export function dailyPackFor(dateKey: string): WriteMap {
  const [, year, month, date] = /^(\d{4})(\d\d)(\d\d)$/.exec(dateKey) ?? [];
  const dayNumber = Date.UTC(Number(year), Number(month) - 1, Number(date)) / day;
  const turn = ((dayNumber % themes.length) + themes.length) % themes.length;
  const theme = themes[turn];
  if (!theme) throw new RangeError(`"${dateKey}" is not a day`);
  return dailySpecialPackShape.write({
    id: `daily_${dateKey}`,
    categoryType: dailySpecialPackType,
    categoryId: 100 + turn,
    categoryName: theme.name,
    date: dateKey,
    words: theme.words.map(({ word, colors, difficulty }) => {
      const level = decodeStoredEnum(wordDifficulties, difficulty);
      return { word, colors: new Set(colors), difficulty: level, ...terms[level] };
    }),
  });
}
