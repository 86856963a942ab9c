import wordPacks from '../../assets/data/sources/word_packs.json' with { type: 'json' };
import type { Random } from '../../src/random';
import { newWord, type Word, type WordDifficulty } from '../../src/records/Word';
import { coinRewards, pointRewards } from '../../src/words/wordRewards';

/** Numbers of the last easy and the last medium word pack. Packs get harder with their number. */
const lastEasyPack = 5;
const lastMediumPack = 12;

const difficulties = new Map<string, WordDifficulty>(
  wordPacks.packs.flatMap((words, index) => {
    const difficulty = index < lastEasyPack ? 'easy' : index < lastMediumPack ? 'medium' : 'hard';
    return words.map(({ word }) => [word, difficulty] as const);
  }),
);

/** Words without a pack belong to special days and are rarely easy. */
export const difficultyOf = (word: string): WordDifficulty => difficulties.get(word) ?? 'medium';

/** Picks like players do: mostly medium. */
export function pickDifficulty(random: Random): WordDifficulty {
  const dice = random();
  return dice < 0.35 ? 'easy' : dice < 0.8 ? 'medium' : 'hard';
}

/** Returns the word with the rewards for guessing a robot's drawing. */
export const robotWord = (difficulty: WordDifficulty): Word => ({
  ...newWord(),
  categoryName: 'Word Pack',
  difficulty,
  coinReward: coinRewards[difficulty],
  pointReward: pointRewards[difficulty],
});
