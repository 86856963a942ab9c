import { readFileSync } from 'node:fs';
import { afterAll, beforeAll, beforeEach, describe, expect, it, vi } from 'vitest';
import { expectLog } from '../../server/testing/expectLog';
import { startTestServer, type TestServer } from '../../server/testing/testServer';
import type { Documents } from '../backend/Documents';
import { type DailySpecialPack, dailySpecialPackShape, dayKeyText } from '../records/DailySpecialPack';
import { emptyPlayerRecord } from '../records/PlayerRecord';
import { noStats } from '../records/StatsData';
import { type Word, wordDifficulties } from '../records/Word';
import { newWordUsage, type WordUsage } from '../records/WordUsage';
import type { PreferenceStore } from '../registry/contracts/PreferenceStore';
import type { WordChoice } from '../registry/contracts/WordService';
import { PlayerWords } from './PlayerWords';
import { WordDataService, type WordFile } from './WordDataService';

const noon = new Date(2031, 4, 6, 12);
let now = noon;
const daily: DailySpecialPack = {
  id: 'daily',
  categoryType: 'daily_special_pack',
  categoryId: 90,
  categoryName: 'Picnic',
  date: dayKeyText(noon),
  words: (['easy', 'hard'] as const).map((difficulty) => ({
    word: `${difficulty} basket`,
    colors: new Set([0xff00ff00]),
    coinReward: 5,
    pointReward: 0,
    difficulty,
    price: 30,
  })),
};

let server: TestServer;
let documents: Documents;
beforeAll(async () => {
  server = await startTestServer();
  const phone = await server.connect();
  await phone.accounts.signInAnonymously();
  ({ documents } = phone);
  server.services.commits.run((commit) =>
    commit.set(['daily_content', 'daily'], dailySpecialPackShape.write(daily)),
  );
});
afterAll(() => server.close());

function readFile(file: WordFile): Promise<unknown> {
  const folder = ['ftue_pack_config', 'group_pack_config'].includes(file) ? '' : 'sources/';
  const address = new URL(`../../assets/data/${folder}${file}.json`, import.meta.url);
  return Promise.resolve(JSON.parse(readFileSync(address, 'utf8')));
}

/** Returns a device's preferences that exist only in memory. */
function memoryPreferences(): PreferenceStore {
  const values = new Map<string, unknown>();
  const read = <Value>(key: string) => values.get(key) as Value | undefined;
  const write = async (key: string, value: unknown) => Boolean(values.set(key, value));
  return {
    prefGetInt: read,
    prefGetBool: read,
    readPreferenceString: read,
    readStringListPreference: read,
    prefContainsKey: (key) => values.has(key),
    prefSetInt: write,
    prefSetBool: write,
    setStringPreference: write,
    setStringListPreference: write,
    removePreference: async (key) => values.delete(key),
  };
}

let preferences: PreferenceStore;
let stored: WordUsage | undefined;
let offline: boolean;
const logEvent = vi.fn();
beforeEach(() => {
  preferences = memoryPreferences();
  stored = undefined;
  offline = false;
  now = noon;
  logEvent.mockClear();
});

async function openWords({ level = 1, drawings = 0 } = {}): Promise<PlayerWords> {
  const { user, presence } = emptyPlayerRecord;
  const words = new PlayerWords({
    data: new WordDataService(readFile),
    documents,
    player: {
      currentPlayer: { user: { ...user, level, stats: { ...noStats, drawings } }, presence },
      loadWordUsage: async () => {
        if (offline) throw new Error('offline');
        return stored;
      },
      saveWordUsage: async (usage) => {
        stored = usage;
        return true;
      },
    },
    preferences,
    analytics: { logEvent },
    now: () => now,
  });
  await words.loaded();
  return words;
}

const difficultyWords = ({ words }: WordChoice): Word[] =>
  wordDifficulties.map((difficulty) => words[difficulty]);
const texts = (words: readonly Word[]) => words.map(({ word }) => word);

describe('The words of a turn', () => {
  it('stay until one is picked, and are new the next time', async () => {
    const words = await openWords();
    const first = words.gameWordChoice('game');
    expect(difficultyWords(first).map(({ wordPack }) => wordPack)).toEqual([1, 2, 4]);
    expect(new Set(texts([...difficultyWords(first), ...first.specialWords])).size).toBe(9);
    // After a restart the same words are offered. Their colours aren't stored, but looked up again.
    const again = (await openWords()).gameWordChoice('game');
    expect(texts(again.specialWords)).toEqual(texts(first.specialWords));
    expect(difficultyWords(again).map(({ colors }) => colors)).toEqual(
      difficultyWords(first).map(({ colors }) => colors),
    );
    const refreshed = words.refreshGameWordChoice('game', first);
    expect(refreshed.specialWords).toBe(first.specialWords);
    words.clearCachedWordChoice('game');
    const shown = texts([...difficultyWords(first), ...difficultyWords(refreshed)]);
    expect(texts(difficultyWords(words.gameWordChoice('game'))).some((word) => shown.includes(word))).toBe(
      false,
    );
    expect(stored?.displayedWords).toHaveLength(9);
  });

  it('are three different ones, even when packs are missing and no word is new any more', async () => {
    stored = { ...newWordUsage, easyPacks: [900], mediumPacks: [900], hardPacks: [-4, 0, 2] };
    const words = await openWords({ drawings: 50 });
    for (let turn = 0; turn < 250; turn += 1) {
      const offered = texts(difficultyWords(words.gameWordChoice(`game${turn}`)));
      expect(new Set(offered.filter((word) => word !== '')).size).toBe(3);
    }
  });

  it('are forgotten for games that never went on', async () => {
    const words = await openWords();
    for (let game = 0; game <= 100; game += 1) words.gameWordChoice(`game${game}`);
    const isKept = [0, 1].map((game) => preferences.prefContainsKey(`game${game}:ws:words`));
    expect(isKept).toEqual([false, true]);
  });

  it('follow the level of a group', async () => {
    const words = await openWords();
    expect(() => words.buildWordChoices('group', undefined, [])).toThrow();
    const { easy, medium, hard } = words.buildWordChoices('group', 1, []).words;
    // The same words are offered at once when the player comes back.
    expect(words.buildWordChoices('group', undefined, []).words).toMatchObject({ easy, medium, hard });
    expect(easy.wordPack).toBe(1);
    expect([5, 6]).toContain(medium.wordPack);
    expect([10, 11]).toContain(hard.wordPack);
  });
});

describe('The daily special word', () => {
  it('is for players above level 2, free once a day, and hard only after that', async () => {
    expect((await openWords({ level: 2 })).gameWordChoice('a').dailySpecialWord).toBeUndefined();
    const words = await openWords({ level: 3 });
    expect(words.buildWordChoices('a group', 3, [])).not.toHaveProperty('dailySpecialWord');
    const { dailySpecialWord } = words.gameWordChoice('b');
    expect(dailySpecialWord).toMatchObject({ word: 'EASY BASKET', wordType: 'dailySpecial', wordPack: -1 });
    expect(words.dailySpecialWordPrice('EASY BASKET')).toBe(0);
    expect(words.gameWordChoice('c').dailySpecialWord).toBeUndefined();
    words.markDailySpecialWordSelected();
    expect(words.dailySpecialWordPrice('EASY BASKET')).toBe(30);
    expect(words.gameWordChoice('d').dailySpecialWord?.word).toBe('HARD BASKET');
  });

  it('changes at midnight, also in a game that stays open', async () => {
    const words = await openWords({ level: 3 });
    words.gameWordChoice('a');
    words.markDailySpecialWordSelected();
    now = new Date(2031, 4, 7, 8);
    // Makes the word selection load the new day's words first.
    expect(() => words.gameWordChoice('a')).toThrow();
    expectLog('error', "Today's special words could not be loaded");
    await words.loaded();
    const next = { ...daily, date: dayKeyText(now), words: [{ ...daily.words[0]!, word: 'red basket' }] };
    server.services.commits.run((commit) =>
      commit.set(['daily_content', 'next'], dailySpecialPackShape.write(next)),
    );
    // Each word selection only asks for its words. The first one still lacks the special word.
    await vi.waitFor(() => expect(words.gameWordChoice('a').dailySpecialWord?.word).toBe('RED BASKET'));
    expect(words.dailySpecialWordPrice('RED BASKET')).toBe(0);
  });
});

describe("The player's history", () => {
  it('is never overwritten while it cannot be read', async () => {
    vi.spyOn(console, 'error').mockImplementation(() => {});
    stored = { ...newWordUsage, guessedWords: ['OWL'], easyPacks: [8, 9] };
    offline = true;
    const words = await openWords();
    await words.rememberRecentItem('CACTUS');
    expect(stored.guessedWords).toEqual(['OWL']);
    offline = false;
    await words.rememberRecentItem('SUN');
    expect(stored).toMatchObject({ guessedWords: ['OWL', 'CACTUS', 'SUN'], easyPacks: [8, 9] });
    // Once the history is read, it isn't replaced by a later read.
    stored = newWordUsage;
    await words.loaded();
    await words.rememberRecentItem('MOON');
    expect(stored.guessedWords).toEqual(['OWL', 'CACTUS', 'SUN', 'MOON']);
    vi.restoreAllMocks();
  });

  it('reports when the packs change', async () => {
    stored = {
      ...newWordUsage,
      ftueMode: false,
      naturalProgression: { easyCount: 99, mediumCount: 0, hardCount: 0 },
    };
    const words = await openWords({ drawings: 20 });
    const { easy } = words.gameWordChoice('game').words;
    await words.updateWordUsage(easy, 21);
    expect(stored.easyPacks).toEqual([2, 3]);
    expect(logEvent).toHaveBeenCalledExactlyOnceWith('ws_natural_progression', {
      easy_pack_id: 1,
      medium_pack_id: 5,
      hard_pack_id: 11,
      easy_increment: 1,
      medium_increment: 0,
      hard_increment: 0,
    });
  });
});
