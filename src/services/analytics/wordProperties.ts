import type { Word } from '../../records/Word';
import type { EventProperties } from '../../registry/contracts/AppAnalytics';
import type { WordChoice } from '../../registry/contracts/WordService';

/** What analytics say of a word. */
export const wordProperties = (word: Word): EventProperties => ({
  word: word.word,
  difficulty: word.difficulty,
  category: word.categoryName,
  word_pack: word.wordPack,
  reward: word.coinReward,
});

/** What analytics say of the words on offer. */
export const choiceProperties = ({ words, specialWords }: WordChoice): EventProperties => ({
  easy: words.easy.word,
  medium: words.medium.word,
  hard: words.hard.word,
  special: specialWords.map(({ word }) => word),
});
