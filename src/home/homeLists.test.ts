import { createElement } from 'react';
import { EMPTY, firstValueFrom, last, of } from 'rxjs';
import { expect, test, vi } from 'vitest';
import { Timestamp } from '../backend/Timestamp';
import { GameModel } from '../data/games/GameModel';
import { gameTurnText } from '../data/games/gameTurnText';
import type { CanvasState } from '../records/CanvasData';
import { eitherTurn, type GameData, newGameData } from '../records/GameData';
import { FeatureLoader } from '../registry/contracts/FeatureLoader';
import { MatchmakingService } from '../registry/contracts/MatchmakingService';
import { OwnPlayer } from '../registry/contracts/OwnPlayer';
import { PreferenceStore } from '../registry/contracts/PreferenceStore';
import { openPlayerScope } from '../registry/services';
import type { HomeBloc } from './HomeBloc';
import { hasUnstartedRunningEvent } from './hasUnstartedRunningEvent';
import { homeLists } from './homeLists';
import { archivedAttentionCount } from './rows/archivedAttentionCount';
import { archiveRows } from './rows/archiveRows';
import { formatLastActivity } from './rows/formatLastActivity';
import { gameRows } from './rows/gameRows';
import type { HomeRow } from './rows/HomeRow';
import { followRows } from './rows/rowSources';

function gameWith(mine: CanvasState, theirs: CanvasState, turn: string, hour = 0): GameData {
  const game = newGameData('me', 'bo', 'friends');
  const canvas = (id: string, state: CanvasState) => ({ ...game.canvasData[id]!, state });
  const canvasData = { me: canvas('me', mine), bo: canvas('bo', theirs) };
  return { ...game, turn, canvasData, updatedAt: new Timestamp(hour * 3600) };
}

test.each<[CanvasState, CanvasState, string, string]>([
  ['draw', 'wait', 'me', 'Your turn to draw'],
  ['wait', 'guess', 'me', 'Your turn to guess'],
  ['guess', 'guess', eitherTurn, 'Your turn to guess'],
  ['wait', 'draw', 'bo', 'Their turn to draw'],
  ['guess', 'wait', 'bo', 'Their turn to guess'],
  ['playback', 'guess', 'me', 'Your turn to guess'],
  ['wait', 'playback', 'me', 'Their turn to guess'],
  ['unknown', 'unknown', 'me', "Let's play?"],
])('mine %s, theirs %s, turn of %s: %s', (mine, theirs, turn, text) => {
  expect(gameTurnText(gameWith(mine, theirs, turn), 'me')).toBe(text);
});

const bloc = {} as HomeBloc;
const model = (game: GameData) => new GameModel('me', game, () => EMPTY);
const keysOf = (rows: readonly HomeRow[]) => rows.map(({ key }) => key);

test("pending matches come before the others' turns, which are sorted by the latest move", () => {
  const [draw, older, newer] = [
    model(gameWith('draw', 'wait', 'me')),
    model(gameWith('guess', 'wait', 'bo', 1)),
    model(gameWith('guess', 'wait', 'bo', 2)),
  ];
  const wish: HomeRow = { key: 'wish', list: 'theirs', rank: 'news', view: createElement('p') };
  const { yours, theirs } = homeLists([...gameRows([draw, older, newer], bloc), wish]);
  expect(keysOf(yours)).toEqual([draw.id]);
  expect(keysOf(theirs)).toEqual(['wish', newer.id, older.id]);
});

test.each([
  [1, true],
  [2, false],
])('at level %i, an empty list can say so before the groups are loaded: %s', (level, isComplete) => {
  const scope = openPlayerScope();
  const services = [
    [OwnPlayer, { currentPlayer: { user: { level } } }],
    [PreferenceStore, { readPreferenceString: () => undefined }],
    [MatchmakingService, { openMatchList: of([]) }],
    [FeatureLoader, { open: () => new Promise(() => {}), isOpen: () => false }],
  ] as const;
  for (const [key, value] of services) scope.register(key as typeof OwnPlayer, value as unknown as OwnPlayer);
  const onRows = vi.fn();
  followRows().subscribe(onRows).unsubscribe();
  expect(onRows).toHaveBeenLastCalledWith({ rows: [], isComplete });
});

test('archived games have a title that counts those waiting for the player', async () => {
  const archivedGames = [gameWith('draw', 'wait', 'me'), gameWith('guess', 'wait', 'bo')].map((game) =>
    model({
      ...game,
      gameSettingsData: { ...game.gameSettingsData, gameArchiveSettings: { me: true } },
    }),
  );
  const { archived } = homeLists(gameRows(archivedGames, bloc));
  const rows = (isOpen: boolean) => archiveRows(archived, archivedGames, isOpen, () => {});
  expect(archiveRows([], [], true, () => {})).toEqual([]);
  expect(rows(false)).toMatchObject([{ key: 'archive', view: { props: { games: archivedGames } } }]);
  const attention = (unread: number) =>
    firstValueFrom(archivedAttentionCount(archivedGames, () => of(unread)).pipe(last()));
  expect(await Promise.all([attention(0), attention(3)])).toEqual([1, 2]);
  expect(keysOf(rows(true))).toEqual(['archive', ...archivedGames.map(({ id }) => `archived ${id}`)]);
});

test('the format of a time depends on the calendar day', () => {
  const now = new Date(2025, 2, 9, 0, 30);
  expect(formatLastActivity(new Date(2025, 2, 9, 0, 5), now)).toBe('12:05 AM');
  expect(formatLastActivity(new Date(2025, 2, 8, 23, 55), now)).toBe('Yesterday');
  expect(formatLastActivity(new Date(2025, 2, 7), now)).toBe('03/07/25');
});

test.each([
  ['is running', 3, -1, 1, false, true],
  ['ends now', 3, -1, 0, false, false],
  ['comes later', 3, 1, 2, false, false],
  ['has been begun', 3, -1, 1, true, false],
  ['comes too early for the player', 2, -1, 1, false, false],
])('an event that %s', (_, level, start, end, isStarted, isMarked) => {
  const event = { start: new Timestamp(10 + start), end: new Timestamp(10 + end) };
  expect(hasUnstartedRunningEvent(level, [{ event, isStarted }], new Timestamp(10))).toBe(isMarked);
});
