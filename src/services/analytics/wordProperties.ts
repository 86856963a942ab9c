import type { Word } from '../../records/Word';
import type { EventProperties } from '../../registry/contracts/AppAnalytics';
import type { WordChoice } from '../../registry/contracts/WordService';

/** Properties of a word for analytics. */
export const wordProperties = (word: Word): EventProperties => ({
  word: word.word,
  difficulty: word.difficulty,
  category: word.categoryName,
  word_pack: word.wordPack,
  reward: word.coinReward,
});

/** Properties of the offered words for analytics. */
export const choiceProperties = ({ words, specialWords }: WordChoice): EventProperties => ({
  easy: words.easy.word,
  medium: words.medium.word,
  hard: words.hard.word,
  special: specialWords.map(({ word }) => word),
});
