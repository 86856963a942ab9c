import dailyThemes from '../../assets/data/daily_themes.json' with { type: 'json' };
import specialCategories from '../../assets/data/sources/special_category_words.json' with { type: 'json' };
import wordPacks from '../../assets/data/sources/word_packs.json' with { type: 'json' };
import type { Random } from '../../src/random';
import { decodeStoredEnum } from '../../src/records/storedEnum';
import { newWord, type Word, type WordDifficulty, wordDifficulties } from '../../src/records/Word';
import { coinRewards, pointRewards } from '../../src/words/wordRewards';

/** Numbers of the last easy and the last medium word pack. Packs get harder with their number. */
const lastEasyPack = 5;
const lastMediumPack = 12;

const packDifficulty = (index: number): WordDifficulty =>
  index < lastEasyPack ? 'easy' : index < lastMediumPack ? 'medium' : 'hard';

/** Difficulty of every word of the game. Each word is in one list only. */
const difficulties = new Map<string, WordDifficulty>([
  ...dailyThemes.flatMap(({ words }) =>
    words.map(({ word, difficulty }) => [word, decodeStoredEnum(wordDifficulties, difficulty)] as const),
  ),
  ...specialCategories.flatMap(({ word_list }) =>
    wordDifficulties.flatMap((difficulty) =>
      word_list[difficulty].words.map(({ word }) => [word, difficulty] as const),
    ),
  ),
  ...wordPacks.packs.flatMap((words, index) =>
    words.map(({ word }) => [word, packDifficulty(index)] as const),
  ),
]);

/** Returns undefined for a word that isn't in the game. */
export const difficultyOf = (word: string): WordDifficulty | undefined => difficulties.get(word);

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
