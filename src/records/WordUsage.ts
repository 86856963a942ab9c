import type { StoredMap } from '../backend/Documents';
import { type Fields, isMissing, readBoolean, readInteger, readIntegers, readMap, readTexts } from './fields';

export interface WordCounts {
  readonly easyCount: number;
  readonly mediumCount: number;
  readonly hardCount: number;
}

const wordLists = [
  'displayedWords',
  'displayedSpecialWords',
  'displayedDailySpecialWords',
  'drawnWords',
  'guessedWords',
] as const;
const packLists = ['easyPacks', 'mediumPacks', 'hardPacks'] as const;

/** Which words the player has met, so that the next ones are new. */
export interface WordUsage
  extends Readonly<Record<(typeof wordLists)[number], readonly string[]>>,
    Readonly<Record<(typeof packLists)[number], readonly number[]>> {
  readonly usageProgression: WordCounts;
  readonly naturalProgression: WordCounts;
  readonly ftueMode: boolean;
}

const noCounts: WordCounts = { easyCount: 0, mediumCount: 0, hardCount: 0 };

/** Where every player begins. */
export const newWordUsage: WordUsage = {
  displayedWords: [],
  displayedSpecialWords: [],
  displayedDailySpecialWords: [],
  drawnWords: [],
  guessedWords: [],
  easyPacks: [1, 2],
  mediumPacks: [5, 6, 7],
  hardPacks: [11, 12, 13],
  usageProgression: noCounts,
  naturalProgression: noCounts,
  ftueMode: true,
};

function readWordCounts(fields: Fields): WordCounts {
  return {
    easyCount: readInteger(fields, 'easyCount'),
    mediumCount: readInteger(fields, 'mediumCount'),
    hardCount: readInteger(fields, 'hardCount'),
  };
}

/** What an older record lacks begins anew; the rest of the player's history is kept. */
export function readWordUsage(stored: Fields): WordUsage {
  const known = Object.entries(stored).filter(([, value]) => !isMissing(value));
  const fields: Fields = { ...newWordUsage, ...Object.fromEntries(known) };
  const words = Object.fromEntries(wordLists.map((key) => [key, readTexts(fields, key)]));
  const packs = Object.fromEntries(packLists.map((key) => [key, readIntegers(fields, key)]));
  return {
    ...(words as Record<(typeof wordLists)[number], string[]>),
    ...(packs as Record<(typeof packLists)[number], number[]>),
    usageProgression: readWordCounts(readMap(fields, 'usageProgression')),
    naturalProgression: readWordCounts(readMap(fields, 'naturalProgression')),
    ftueMode: readBoolean(fields, 'ftueMode'),
  };
}

export function wordUsageToJson(usage: WordUsage): StoredMap {
  return {
    ...Object.fromEntries([...wordLists, ...packLists].map((key) => [key, [...usage[key]]])),
    usageProgression: { ...usage.usageProgression },
    naturalProgression: { ...usage.naturalProgression },
    ftueMode: usage.ftueMode,
  };
}
