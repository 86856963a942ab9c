import { TrackingEvent } from '../records/tracking';
import { byDifficulty, type Word, type WordDifficulty, wordDifficulties } from '../records/Word';
import type { WordCounts, WordUsage } from '../records/WordUsage';
import type { PackLists, WordPackChange } from './wordData';

/**
 * Moves players to harder word packs. The first ten counted drawings decide where a new player starts. Every further
 * ten shift the packs, depending on the chosen difficulties. A pack is also replaced by the next one once enough of
 * its words were drawn.
 */

const usageWindow = 10;
/** Number of a new player's first drawings that don't count. */
const uncountedDrawings = 5;
const noCounts: WordCounts = { easyCount: 0, mediumCount: 0, hardCount: 0 };
const noChange: WordPackChange = { easy: 0, medium: 0, hard: 0 };
const usualPlacement: PackLists = { easy: [3, 4], medium: [7, 8, 9], hard: [12, 13, 14] };
const turnBack: PackLists = { easy: [6, 7], medium: [11, 12, 13], hard: [21, 22, 23] };

const countKeys = { easy: 'easyCount', medium: 'mediumCount', hard: 'hardCount' } as const;
const packKeys = { easy: 'easyPacks', medium: 'mediumPacks', hard: 'hardPacks' } as const;

/** Data about packs from the word files. */
export interface PackRules {
  /** Number of words in each pack. */
  readonly packSizes: readonly number[];
  readonly packChangeConfig: ReadonlyMap<string, WordPackChange>;
  readonly ftuePackConfig: ReadonlyMap<string, PackLists>;
}

/** The reason why the packs changed, with the packs before the change. */
export interface PackProgress {
  readonly event: TrackingEvent;
  readonly packsBefore: PackLists;
  readonly change: WordPackChange;
}

export interface Progressed {
  readonly usage: WordUsage;
  readonly progress?: PackProgress;
}

export const packsOf = (usage: WordUsage): PackLists => ({
  easy: usage.easyPacks,
  medium: usage.mediumPacks,
  hard: usage.hardPacks,
});

/** Appends a text unless the list contains it. Removes the oldest text if the list is full. */
export function remember(
  texts: readonly string[],
  text: string,
  most = Number.POSITIVE_INFINITY,
): readonly string[] {
  if (texts.includes(text)) return texts;
  return texts.length >= most ? [...texts.slice(1), text] : [...texts, text];
}

/**
 * Counts a drawn word, and changes the player's packs if that is due. `drawingsCount` includes this drawing. With
 * `onlyOwnPacks`, words of packs that the player doesn't have are not counted.
 */
export function countDrawnWord(
  before: WordUsage,
  word: Word,
  drawingsCount: number,
  rules: PackRules,
  onlyOwnPacks = false,
): Progressed {
  const usage = { ...before, drawnWords: remember(before.drawnWords, word.word, 20) };
  const isOwnPack = usage[packKeys[word.difficulty]].includes(word.wordPack);
  const counts = drawingsCount > uncountedDrawings && word.wordType === 'normal';
  if (!counts || (onlyOwnPacks && !isOwnPack)) return { usage };

  const isWindowOpen = totalOf(usage.usageProgression) < usageWindow;
  const counted: WordUsage = {
    ...usage,
    naturalProgression: countOne(usage.naturalProgression, word.difficulty),
    usageProgression: isWindowOpen
      ? countOne(usage.usageProgression, word.difficulty)
      : usage.usageProgression,
  };
  // Without word packs, every number would seem to be beyond the last pack.
  if (rules.packSizes.length === 0) return { usage: counted };
  if (totalOf(counted.usageProgression) === usageWindow) {
    return counted.ftueMode ? applyFtueProgression(counted, rules) : applyUsageProgression(counted, rules);
  }
  return counted.ftueMode ? { usage: counted } : checkNaturalProgression(counted, rules);
}

const totalOf = ({ easyCount, mediumCount, hardCount }: WordCounts) => easyCount + mediumCount + hardCount;

const countOne = (counts: WordCounts, difficulty: WordDifficulty): WordCounts => ({
  ...counts,
  [countKeys[difficulty]]: counts[countKeys[difficulty]] + 1,
});

function progressionKey({ easyCount, mediumCount, hardCount }: WordCounts): string {
  return `E${easyCount}-M${mediumCount}-H${hardCount}`;
}

function applyFtueProgression(usage: WordUsage, { ftuePackConfig }: PackRules): Progressed {
  const packs = ftuePackConfig.get(progressionKey(usage.usageProgression)) ?? usualPlacement;
  return { usage: { ...withPacks(usage, packs), usageProgression: noCounts, ftueMode: false } };
}

function applyUsageProgression(usage: WordUsage, rules: PackRules): Progressed {
  const change = rules.packChangeConfig.get(progressionKey(usage.usageProgression)) ?? noChange;
  const shifted = shiftPacks({ ...usage, usageProgression: noCounts }, change, rules.packSizes.length);
  if (wordDifficulties.every((difficulty) => change[difficulty] <= 0)) return { usage: shifted };
  return {
    usage: shifted,
    progress: { event: TrackingEvent.wsUsageProgression, packsBefore: packsOf(usage), change },
  };
}

function checkNaturalProgression(usage: WordUsage, { packSizes }: PackRules): Progressed {
  const packs = packsOf(usage);
  const change: WordPackChange = byDifficulty((difficulty) =>
    isPackUsedUp(packs[difficulty], usage.naturalProgression[countKeys[difficulty]], difficulty, packSizes)
      ? 1
      : 0,
  );
  if (wordDifficulties.every((difficulty) => change[difficulty] === 0)) return { usage };
  return {
    usage: shiftPacks({ ...usage, usageProgression: noCounts }, change, packSizes.length),
    progress: { event: TrackingEvent.wsNaturalProgression, packsBefore: packs, change },
  };
}

export function isPackUsedUp(
  packNumbers: readonly number[],
  count: number,
  difficulty: WordDifficulty,
  packSizes: readonly number[],
): boolean {
  const total = packNumbers.reduce((sum, number) => sum + (packSizes[number - 1] ?? 0), 0);
  return count > total * (difficulty === 'easy' ? 1 / 3 : 0.2);
}

/** Shifts the packs. Keeps them in order, with at least one unused pack between two difficulties. */
export function shiftPacks(usage: WordUsage, change: WordPackChange, packCount: number): WordUsage {
  const moved = (packs: readonly number[], step: number) => packs.map((number) => number + step);
  const first = (packs: readonly number[]) => packs[0] ?? 0;
  const last = (packs: readonly number[]) => packs.at(-1) ?? 0;
  const isTooClose = (lower: readonly number[], upper: readonly number[]) => last(lower) + 1 >= first(upper);
  const above = (lower: readonly number[], before: readonly number[], step: number) => {
    const next = moved(before, step);
    const kept = isTooClose(lower, next) && step < 0 ? before : next;
    return isTooClose(lower, kept) ? moved(kept, last(lower) - first(kept) + 2) : kept;
  };

  const current = packsOf(usage);
  const wanted = moved(current.easy, change.easy);
  const easy = first(wanted) < 1 ? current.easy : wanted;
  const medium = above(easy, current.medium, change.medium);
  const hard = above(medium, current.hard, change.hard);
  if ([easy, medium, hard].some((packs) => last(packs) > packCount)) {
    return withPacks({ ...usage, naturalProgression: noCounts }, turnBack);
  }
  return withPacks(usage, { easy, medium, hard });
}

/** Sets the packs. If a difficulty gets a new one, its count of drawn words starts again. */
function withPacks(usage: WordUsage, packs: PackLists): WordUsage {
  const naturalProgression = { ...usage.naturalProgression };
  const before = packsOf(usage);
  for (const difficulty of wordDifficulties) {
    if (packs[difficulty].some((number) => !before[difficulty].includes(number))) {
      naturalProgression[countKeys[difficulty]] = 0;
    }
  }
  return {
    ...usage,
    naturalProgression,
    easyPacks: packs.easy,
    mediumPacks: packs.medium,
    hardPacks: packs.hard,
  };
}
