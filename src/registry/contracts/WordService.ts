import type { Word, WordDifficulty } from '../../records/Word';
import { serviceKey } from '../Registry';

/** Words that a player can choose from for the next drawing. */
export interface WordChoice {
  readonly words: Readonly<Record<WordDifficulty, Word>>;
  readonly specialWords: readonly Word[];
  readonly dailySpecialWord?: Word;
}

/** Chooses words for games between two players, depending on the words that the player already had. */
export interface WordService {
  /**
   * Resolves when the words, the player's history and today's packs are loaded. Call it before asking for a choice.
   * Fails if the words don't arrive; the next call tries again.
   */
  loaded(): Promise<void>;

  /** Returns the same words until one is picked. Fails while no words are loaded. */
  gameWordChoice(gameId: string): WordChoice;
  /** Replaces the three words of different difficulty. The special words stay. */
  refreshGameWordChoice(gameId: string, old: WordChoice): WordChoice;
  /** Makes the next call return new words for this game or group. */
  clearCachedWordChoice(gameOrGroupId: string): void;

  /** Counts a drawn word. `drawingsCount` includes this drawing. */
  updateWordUsage(word: Word, drawingsCount: number): Promise<void>;
  /** Prevents a guessed word from being offered soon. */
  rememberRecentItem(wordText: string): Promise<void>;

  /** Returns the current price of the daily special word in coins. The first one each day is free. */
  dailySpecialWordPrice(wordText: string): number;
  /** True until today's daily special word was shown. */
  isDailySpecialWordAvailable(): boolean;
  markDailySpecialWordShown(): void;
  /** Called when a drawing of a daily special word was sent. */
  markDailySpecialWordSelected(): void;
}
export const WordService = serviceKey<WordService>('WordService');

/**
 * Chooses words for group play. `level` is the group's word level, `recentWords` are the words that it drew lately.
 */
export interface WordChoiceService {
  /** Without a level it fails, unless it offers the same words again. */
  buildWordChoices(groupId: string, level: number | undefined, recentWords: readonly string[]): WordChoice;
  refreshWordChoice(
    groupId: string,
    old: WordChoice,
    level: number,
    recentWords: readonly string[],
  ): WordChoice;
  recordDrawnWord(word: Word, drawingsCount: number): void;
}
export const WordChoiceService = serviceKey<WordChoiceService>('WordChoiceService');
