import { nowMillis } from '../backend/clock';
import type { Documents } from '../backend/Documents';
import { openCollection } from '../data/openCollection';
import {
  type DailySpecialPack,
  dailySpecialPackOf,
  dayKeyText,
  findDailySpecialWord,
  isWithinToday,
} from '../records/DailySpecialPack';
import { type Word, wordDifficulties } from '../records/Word';
import { where } from '../records/where';
import type { AppAnalytics } from '../registry/contracts/AppAnalytics';
import type { OwnPlayer } from '../registry/contracts/OwnPlayer';
import type { PreferenceStore } from '../registry/contracts/PreferenceStore';
import type { WordChoice, WordChoiceService, WordService } from '../registry/contracts/WordService';
import { loadOnce } from '../state/loadOnce';
import { inTime } from '../state/waits';
import { countDrawnWord, type PackProgress, remember } from './packProgression';
import { WordChoiceCache } from './WordChoiceCache';
import type { WordDataService } from './WordDataService';
import { type DifficultyWords, WordPicker } from './WordPicker';
import { WordUsageKeeper } from './WordUsageKeeper';

export interface PlayerWordsNeeds {
  readonly data: WordDataService;
  readonly documents: Documents;
  readonly player: Pick<OwnPlayer, 'currentPlayer' | 'loadWordUsage' | 'saveWordUsage'>;
  readonly preferences: PreferenceStore;
  readonly analytics: Pick<AppAnalytics, 'logEvent'>;
  readonly now?: () => Date;
}

/** Milliseconds. The other words needn't wait longer for the daily one. */
const dailyTimeout = 3000;
const shownAt = 'lastDailySpecialWordAt';
const selectedAt = 'lastDailySpecialWordSelectedAt';

/** Offers words to the signed-in player, and records them so that later ones are new. */
export class PlayerWords implements WordService, WordChoiceService {
  private readonly data: WordDataService;
  private readonly keeper: WordUsageKeeper;
  private readonly cache: WordChoiceCache;
  private readonly now: () => Date;
  private loadedDailyPacks: readonly DailySpecialPack[] = [];
  /** The day for which everything was last loaded. */
  private loadedDay = '';

  constructor(private readonly needs: PlayerWordsNeeds) {
    this.data = needs.data;
    this.now = needs.now ?? (() => new Date(nowMillis()));
    this.cache = new WordChoiceCache(needs.preferences);
    this.keeper = new WordUsageKeeper(needs.player, (usage) =>
      this.isDailySpecialWordAvailable() ? { ...usage, displayedDailySpecialWords: [] } : usage,
    );
    // Loads only the history. The words themselves are one of the largest downloads of the game, and are loaded after
    // home.
    void this.keeper.load();
  }

  async loaded(): Promise<void> {
    const { today } = this;
    const packs = this.loadDailyPacks(today).catch((error) =>
      console.error("Today's special words could not be loaded", error),
    );
    await Promise.all([this.data.loadWordData(), this.keeper.load(), inTime(dailyTimeout, packs)]);
    this.loadedDay = today;
  }

  /** The packs of each day are loaded once. A game may stay open overnight. */
  private readonly loadDailyPacks = loadOnce(async (day) => {
    const packs = openCollection(this.needs.documents, 'daily_content');
    const found = await packs.query({ where: [where('daily_content', 'date', '==', day)] });
    if (found.length === 0) throw new Error(`There are none for ${day} yet`);
    this.loadedDailyPacks = [...this.loadedDailyPacks, ...found];
  });

  private get today(): string {
    return dayKeyText(this.now());
  }

  private get dailyPacks(): readonly DailySpecialPack[] {
    const { today } = this;
    return this.loadedDailyPacks.filter(({ date }) => date === today);
  }

  gameWordChoice(gameId: string): WordChoice {
    const choice = this.cachedOr(gameId, () => this.picker().pickGameWords());
    // The backend publishes them soon if it was off or asleep until now. Then the next selection has them.
    if (this.dailyPacks.length === 0) this.loadDailyPacks(this.today).catch(() => {});
    return choice;
  }

  /** Groups get no daily special word. */
  buildWordChoices(groupId: string, level: number | undefined, recentWords: readonly string[]): WordChoice {
    const pickWords = () => {
      if (level === undefined) throw new Error('The group is still loading');
      return this.picker().pickLevelWords(level, recentWords);
    };
    return this.cachedOr(groupId, pickWords, false);
  }

  private cachedOr(id: string, pickWords: () => DifficultyWords, hasDailyWord = true): WordChoice {
    // Without the player's history the words would be those for beginners, and would be cached for this game. After
    // midnight the new day's special words are missing.
    if (this.loadedDay !== this.today) throw new Error('The words are still loading');
    const cached = this.loadCachedWordChoice(id, hasDailyWord);
    if (cached) return cached;
    const words = pickWords();
    const picker = this.picker();
    const exclude = wordDifficulties.map((difficulty) => words[difficulty].word);
    const specialWords = picker.pickSpecialWordOffers(exclude);
    const dailySpecialWord = hasDailyWord ? picker.pickDailySpecialWord(exclude) : undefined;
    return this.offer(id, { words, specialWords, ...(dailySpecialWord && { dailySpecialWord }) });
  }

  refreshGameWordChoice(gameId: string, old: WordChoice): WordChoice {
    return this.offer(gameId, { ...old, words: this.picker().pickGameWords() });
  }

  refreshWordChoice(
    groupId: string,
    old: WordChoice,
    level: number,
    recentWords: readonly string[],
  ): WordChoice {
    return this.offer(groupId, { ...old, words: this.picker().pickLevelWords(level, recentWords) });
  }

  private offer(id: string, choice: WordChoice): WordChoice {
    void this.recordDisplayedWords(choice);
    this.cache.save(id, choice);
    return choice;
  }

  private picker(): WordPicker {
    const { user } = this.needs.player.currentPlayer;
    return new WordPicker(this.data, {
      usage: this.keeper.usage,
      drawings: user.stats?.drawings ?? 0,
      level: user.level ?? 0,
      dailyPacks: this.dailyPacks,
      drewDailyWordToday: this.isToday(selectedAt),
    });
  }

  private recordDisplayedWords({ words, specialWords, dailySpecialWord }: WordChoice): Promise<void> {
    return this.keeper.change((usage) => ({
      ...usage,
      displayedWords: wordDifficulties.reduce(
        (texts, difficulty) => remember(texts, words[difficulty].word, 10),
        usage.displayedWords,
      ),
      displayedSpecialWords: specialWords.reduce(
        (texts, { word }) => remember(texts, word, 18),
        usage.displayedSpecialWords,
      ),
      displayedDailySpecialWords: dailySpecialWord
        ? remember(usage.displayedDailySpecialWords, dailySpecialWord.word)
        : usage.displayedDailySpecialWords,
    }));
  }

  /** Returns the cached choice with its colours. A daily word of an earlier day is replaced. */
  private loadCachedWordChoice(id: string, hasDailyWord: boolean): WordChoice | undefined {
    const cached = this.cache.load(id);
    if (!cached) return undefined;
    const withColors = (word: Word): Word => ({ ...word, colors: this.data.colorsOf(word) });
    const { easy, medium, hard } = cached.words;
    const choice: WordChoice = {
      words: { easy: withColors(easy), medium: withColors(medium), hard: withColors(hard) },
      specialWords: cached.specialWords.map(withColors),
    };
    if (!hasDailyWord) return choice;
    const old = cached.dailySpecialWord;
    const entry = old && findDailySpecialWord(dailySpecialPackOf(this.dailyPacks), old.word);
    if (old && entry) return { ...choice, dailySpecialWord: { ...old, colors: entry.colors } };

    const shown = [easy, medium, hard, ...cached.specialWords].map(({ word }) => word);
    const dailySpecialWord = this.picker().pickDailySpecialWord(shown);
    if (old || dailySpecialWord) this.cache.saveDailyWord(id, dailySpecialWord);
    if (!dailySpecialWord) return choice;
    void this.keeper.change((usage) => ({
      ...usage,
      displayedDailySpecialWords: remember(usage.displayedDailySpecialWords, dailySpecialWord.word),
    }));
    return { ...choice, dailySpecialWord };
  }

  clearCachedWordChoice(id: string): void {
    this.cache.clear(id);
  }

  updateWordUsage(word: Word, drawingsCount: number): Promise<void> {
    return this.countWord(word, drawingsCount, false);
  }

  recordDrawnWord(word: Word, drawingsCount: number): void {
    void this.countWord(word, drawingsCount, true);
  }

  private countWord(word: Word, drawingsCount: number, onlyOwnPacks: boolean): Promise<void> {
    const rules = {
      packSizes: this.data.wordPacks.map((pack) => pack.length),
      packChangeConfig: this.data.packChangeConfig,
      ftuePackConfig: this.data.ftuePackConfig,
    };
    let progress: PackProgress | undefined;
    const stored = this.keeper.change((usage) => {
      const counted = countDrawnWord(usage, word, drawingsCount, rules, onlyOwnPacks);
      progress = counted.progress;
      return counted.usage;
    });
    if (progress) this.logProgress(progress);
    return stored;
  }

  private logProgress({ event, packsBefore, change }: PackProgress): void {
    this.needs.analytics.logEvent(event, {
      easy_pack_id: packsBefore.easy[0],
      medium_pack_id: packsBefore.medium[0],
      hard_pack_id: packsBefore.hard[0],
      easy_increment: change.easy,
      medium_increment: change.medium,
      hard_increment: change.hard,
    });
  }

  rememberRecentItem(wordText: string): Promise<void> {
    return this.keeper.change((usage) => ({
      ...usage,
      guessedWords: remember(usage.guessedWords, wordText, 10),
    }));
  }

  dailySpecialWordPrice(wordText: string): number {
    if (!this.isToday(selectedAt)) return 0;
    return findDailySpecialWord(dailySpecialPackOf(this.dailyPacks), wordText)?.price ?? 0;
  }

  isDailySpecialWordAvailable(): boolean {
    return !this.isToday(shownAt);
  }

  markDailySpecialWordShown(): void {
    void this.needs.preferences.prefSetInt(shownAt, this.now().getTime());
  }

  markDailySpecialWordSelected(): void {
    void this.needs.preferences.prefSetInt(selectedAt, this.now().getTime());
  }

  private isToday(key: string): boolean {
    const time = this.needs.preferences.prefGetInt(key);
    return time !== undefined && isWithinToday(time, this.now());
  }
}
