import { expect, test } from 'vitest';
import type { StoredMap } from '../backend/Documents';
import { gameDataToJson, newGameData, readGameData } from './GameData';
import { matchDataToJson, newMatchData, readMatchData } from './MatchData';

const stored = (change: (game: StoredMap) => void): StoredMap => {
  const game = gameDataToJson(newGameData('ada', 'bo', 'friends')) as StoredMap;
  change(game);
  return game;
};

test('games and match requests come back as they were written', () => {
  const game = newGameData('ada', 'bo', 'recommended');
  expect(readGameData(gameDataToJson(game) as StoredMap)).toEqual(game);
  const match = newMatchData('m', 'ada', 'drawing');
  expect(readMatchData(matchDataToJson(match) as StoredMap)).toEqual(match);
  expect(game.id).toMatch(/^[\da-f]{8}-[\da-f]{4}-4[\da-f]{3}-[89ab][\da-f]{3}-[\da-f]{12}$/);
});

test('a game may lack its streaks and archive switches, nothing else', () => {
  const game = readGameData(
    stored((fields) => {
      delete fields.currentStreak;
      delete fields.maxStreak;
      (fields.gameSettings as StoredMap).archiveGameSettings = null;
    }),
  );
  expect(game).toMatchObject({ streak: 0, maxStreak: 0 });
  expect(game.gameSettingsData.gameArchiveSettings).toBeUndefined();
  expect(() => readGameData(stored((fields) => delete fields.updatedAt))).toThrow();
  expect(() => readGameData(stored((fields) => delete fields.status))).toThrow(
    'A value must be provided. Supported values: unknown, active, blocked, deleted',
  );
});
