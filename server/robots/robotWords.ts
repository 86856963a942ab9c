import wordPacks from '../../assets/data/sources/word_packs.json' with { type: 'json' };
import type { Random } from '../../src/random';
import { newWord, type Word, type WordDifficulty } from '../../src/records/Word';
import { coinRewards, pointRewards } from '../../src/words/wordRewards';

/** The last packs that count as easy and as medium here: packs get harder with their number. */
const lastEasyPack = 5;
const lastMediumPack = 12;

const difficulties = new Map<string, WordDifficulty>(
  wordPacks.packs.flatMap((words, index) => {
    const difficulty = index < lastEasyPack ? 'easy' : index < lastMediumPack ? 'medium' : 'hard';
    return words.map(({ word }) => [word, difficulty] as const);
  }),
);

/** Words of no pack are those of special days, seldom quite easy. */
export const difficultyOf = (word: string): WordDifficulty => difficulties.get(word) ?? 'medium';

/** As people pick: mostly something in between. */
export function pickDifficulty(random: Random): WordDifficulty {
  const dice = random();
  return dice < 0.35 ? 'easy' : dice < 0.8 ? 'medium' : 'hard';
}

/** What a robot's drawing is worth to the guesser. */
export const robotWord = (difficulty: WordDifficulty): Word => ({
  ...newWord(),
  categoryName: 'Word Pack',
  difficulty,
  coinReward: coinRewards[difficulty],
  pointReward: pointRewards[difficulty],
});
