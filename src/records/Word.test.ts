import { describe, expect, it } from 'vitest';
import { newWord, type Word, wordFromJson, wordRewardPoints, wordToJson } from './Word';

const cactus: Word = {
  ...newWord(),
  id: 7,
  categoryId: 3,
  categoryName: 'Desert',
  word: 'CACTUS',
  coinReward: 3,
  pointReward: 7,
  wordType: 'special',
  difficulty: 'hard',
  keywords: ['green'],
  colors: new Set([0xff3fb55b]),
};

describe('Word', () => {
  it('keeps everything but its colours when stored', () => {
    const { colors, ...kept } = cactus;
    expect(wordFromJson(JSON.parse(JSON.stringify(wordToJson(cactus))))).toEqual(kept);
    expect(cactus.colors).toBe(colors);
  });

  it('fills in defaults for older records, and refuses one without its required fields', () => {
    const { point_reward, word_pack, keywords, ...older } = wordToJson(cactus);
    expect(wordFromJson(older)).toMatchObject({ pointReward: 0, wordPack: -1, keywords: [] });
    expect(() => wordFromJson({ ...older, word: null })).toThrow();
    expect(() => wordFromJson({ ...older, word_type: 'Special' })).toThrow(
      '`Special` is not one of the supported values: normal, special, dailySpecial',
    );
  });

  it.each([
    [{ wordType: 'special', difficulty: 'hard', pointReward: 7 }, 7],
    [{ wordType: 'special', difficulty: 'hard', pointReward: 0 }, 10],
    [{ wordType: 'dailySpecial', difficulty: 'easy', pointReward: 0 }, 5],
    [{ wordType: 'normal', difficulty: 'medium', pointReward: -3 }, 10],
  ] as const)('%o earns %i points', (fields, points) => {
    expect(wordRewardPoints({ ...newWord(), ...fields })).toBe(points);
  });
});
