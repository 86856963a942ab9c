import { EMPTY } from 'rxjs';
import { expect, test } from 'vitest';
import { Timestamp } from '../../backend/Timestamp';
import { eitherTurn, newGameData } from '../../records/GameData';
import { GameModel } from './GameModel';
import { isGameIdle } from './isGameIdle';

const hour = 3_600_000;

test.each([
  ['never played well', 0, 'bo', false, 5],
  ['at their best of 5', 5, 'bo', false, 7],
  ['at their best of 6', 6, 'bo', false, 14],
  ['a best streak that never becomes idle', 10, 'bo', false, undefined],
  ['either player may move', 0, eitherTurn, false, undefined],
  ['archived already', 0, 'bo', true, undefined],
])('%s', (_, maxStreak, turn, archived, idleDays) => {
  const game = newGameData('me', 'bo', 'friends');
  const gameSettingsData = { ...game.gameSettingsData, gameArchiveSettings: { me: archived } };
  const stored = { ...game, maxStreak, turn, gameSettingsData, updatedAt: Timestamp.fromMillis(0) };
  const model = new GameModel('me', stored, () => EMPTY);
  const idleFrom = Array.from({ length: 24 * 60 }, (_, hours) => hours).find((hours) =>
    isGameIdle(model, hours * hour),
  );
  expect(idleFrom).toBe(idleDays && idleDays * 24);
});
