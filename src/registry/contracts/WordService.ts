import type { Word, WordDifficulty } from '../../records/Word';
import { serviceKey } from '../Registry';

/** What a player may draw next. */
export interface WordChoice {
  readonly words: Readonly<Record<WordDifficulty, Word>>;
  readonly specialWords: readonly Word[];
  readonly dailySpecialWord?: Word;
}

/** The words of one-to-one games, and what the player has met so far. */
export interface WordService {
  /** Resolves when words, the player's history and today's packs are there. Choices need it. */
  loaded(): Promise<void>;

  /** The same words until one is picked. Fails while no words are loaded. */
  gameWordChoice(gameId: string): WordChoice;
  /** Three new difficulty words; the others stay. */
  refreshGameWordChoice(gameId: string, old: WordChoice): WordChoice;
  /** The next choice of this game or group will be a new one. */
  clearCachedWordChoice(gameOrGroupId: string): void;

  /** Counts a drawn word. `drawingsCount` includes this drawing. */
  updateWordUsage(word: Word, drawingsCount: number): Promise<void>;
  /** Keeps a guessed word from being offered soon. */
  rememberRecentItem(wordText: string): Promise<void>;

  /** Coins for the daily special word now; the day's first one is free. */
  dailySpecialWordPrice(wordText: string): number;
  /** True until today's daily special word was shown. */
  isDailySpecialWordAvailable(): boolean;
  markDailySpecialWordShown(): void;
  /** A drawing of a daily special word was sent. */
  markDailySpecialWordSelected(): void;
}
export const WordService = serviceKey<WordService>('WordService');

/** The words of group play. `level` is the group's word level, `recentWords` what it drew lately. */
export interface WordChoiceService {
  buildWordChoices(groupId: string, level: number, recentWords: readonly string[]): WordChoice;
  refreshWordChoice(
    groupId: string,
    old: WordChoice,
    level: number,
    recentWords: readonly string[],
  ): WordChoice;
  recordDrawnWord(word: Word, drawingsCount: number): void;
}
export const WordChoiceService = serviceKey<WordChoiceService>('WordChoiceService');
