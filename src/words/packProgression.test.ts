import { describe, expect, it } from 'vitest';
import { newWord, type WordDifficulty } from '../records/Word';
import { newWordUsage, type WordUsage } from '../records/WordUsage';
import {
  countDrawnWord,
  isPackUsedUp,
  type PackRules,
  packsOf,
  remember,
  shiftPacks,
} from './packProgression';
import type { PackLists, WordPackChange } from './wordData';

const rules: PackRules = {
  packSizes: Array(40).fill(25),
  packChangeConfig: new Map(),
  ftuePackConfig: new Map(),
};
const packs = (easy: number[], medium: number[], hard: number[]): PackLists => ({ easy, medium, hard });
const withPacks = ({ easy, medium, hard }: PackLists): WordUsage => ({
  ...newWordUsage,
  ftueMode: false,
  easyPacks: easy,
  mediumPacks: medium,
  hardPacks: hard,
});

/** Draws new words of the player's own packs, one for each letter: e, m or h for the difficulty. */
function draw(
  usage: WordUsage,
  letters: string,
  { drawingsCount = 6, ...changed }: Partial<PackRules> & { drawingsCount?: number } = {},
) {
  const difficulties: Record<string, WordDifficulty> = { e: 'easy', m: 'medium', h: 'hard' };
  return [...letters].reduce((current, letter, index) => {
    const difficulty = difficulties[letter]!;
    const word = {
      ...newWord(),
      word: `${letter}${index}`,
      difficulty,
      wordPack: packsOf(current)[difficulty][0]!,
    };
    return countDrawnWord(current, word, drawingsCount, { ...rules, ...changed }).usage;
  }, usage);
}

describe('A new player', () => {
  it('gets their packs after ten counted drawings', () => {
    const nearly = draw(newWordUsage, 'eeeemmmhh');
    expect(packsOf(nearly)).toEqual(packsOf(newWordUsage));
    const placed = draw(nearly, 'h');
    expect(placed).toMatchObject({ ftueMode: false, usageProgression: { easyCount: 0 } });
    expect(packsOf(placed)).toEqual(packs([3, 4], [7, 8, 9], [12, 13, 14]));
    const ftuePackConfig = new Map([['E4-M3-H3', packs([2, 3], [6, 7, 8], [11, 12, 13])]]);
    expect(packsOf(draw(nearly, 'h', { ftuePackConfig }))).toEqual(packs([2, 3], [6, 7, 8], [11, 12, 13]));
  });

  it('has five drawings that never count, as special words never do', () => {
    const early = draw(newWordUsage, 'eeee', { drawingsCount: 5 });
    expect(early).toEqual({ ...newWordUsage, drawnWords: ['e0', 'e1', 'e2', 'e3'] });
    const special = { ...newWord(), word: 'OWL', wordType: 'special', wordPack: 1 } as const;
    expect(countDrawnWord(newWordUsage, special, 9, rules).usage).toEqual({
      ...newWordUsage,
      drawnWords: ['OWL'],
    });
    const foreign = { ...newWord(), word: 'OWL', wordPack: 30 };
    expect(countDrawnWord(newWordUsage, foreign, 9, rules, true).usage.naturalProgression.easyCount).toBe(0);
  });
});

describe('Later', () => {
  const regular = withPacks(packs([3, 4], [7, 8, 9], [12, 13, 14]));

  it('ten drawings shift the packs by the chosen difficulties', () => {
    const packChangeConfig = new Map([['E10-M0-H0', { easy: 2, medium: 1, hard: 0 }]]);
    const moved = draw(regular, 'eeeeeeeeee', { packChangeConfig });
    expect(packsOf(moved)).toEqual(packs([5, 6], [8, 9, 10], [12, 13, 14]));
    expect(moved).toMatchObject({ naturalProgression: { easyCount: 0 }, usageProgression: { easyCount: 0 } });
  });

  it('a difficulty gets its next pack when enough words of the current ones were drawn', () => {
    expect(isPackUsedUp([1, 2], 20, 'easy', [30, 30])).toBe(false);
    expect(isPackUsedUp([1, 2], 21, 'easy', [30, 30])).toBe(true);
    expect(isPackUsedUp([1, 2, 3], 15, 'medium', [25, 25, 25])).toBe(false);
    expect(isPackUsedUp([1, 2, 3], 16, 'medium', [25, 25, 25])).toBe(true);
    const worn = { ...regular, naturalProgression: { easyCount: 16, mediumCount: 0, hardCount: 3 } };
    const moved = draw(worn, 'e');
    expect(packsOf(moved)).toEqual(packs([4, 5], [7, 8, 9], [12, 13, 14]));
    expect(moved.naturalProgression).toEqual({ easyCount: 0, mediumCount: 0, hardCount: 3 });
  });

  it('nothing is lost while the packs are not loaded', () => {
    const worn = { ...regular, naturalProgression: { easyCount: 99, mediumCount: 99, hardCount: 99 } };
    expect(packsOf(draw(worn, 'eeeeeeeeeeee', { packSizes: [] }))).toEqual(packsOf(regular));
  });

  it.each<[string, PackLists, WordPackChange, PackLists]>([
    [
      'pushes the next ones up',
      packs([3, 4], [5, 6, 7], [11, 12, 13]),
      { easy: 1, medium: 0, hard: 0 },
      packs([4, 5], [7, 8, 9], [11, 12, 13]),
    ],
    [
      'stays above the first pack',
      packs([1, 2], [5, 6, 7], [11, 12, 13]),
      { easy: -2, medium: 0, hard: 0 },
      packs([1, 2], [5, 6, 7], [11, 12, 13]),
    ],
    [
      'keeps a free pack between',
      packs([6, 7], [9, 10, 11], [15, 16, 17]),
      { easy: 0, medium: -1, hard: 0 },
      packs([6, 7], [9, 10, 11], [15, 16, 17]),
    ],
    [
      'turns back after the last pack',
      packs([30, 31], [34, 35, 36], [38, 39, 40]),
      { easy: 0, medium: 0, hard: 1 },
      packs([6, 7], [11, 12, 13], [21, 22, 23]),
    ],
  ])('a shift %s', (_name, before, change, after) => {
    expect(packsOf(shiftPacks(withPacks(before), change, 40))).toEqual(after);
  });
});

it('a history keeps each text once and drops the oldest', () => {
  expect(remember(['A', 'B'], 'A', 2)).toEqual(['A', 'B']);
  expect(remember(['A', 'B'], 'C', 2)).toEqual(['B', 'C']);
});
