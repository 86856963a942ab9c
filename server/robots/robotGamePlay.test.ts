import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test } from 'vitest';
import type { Timestamp } from '../../src/backend/Timestamp';
import { gameChanges } from '../../src/data/games/gameChanges';
import {
  canvasStateOf,
  drawingToGuess,
  finishedGuess,
  opponentIdOf,
  sentDrawing,
  watchedPlayback,
} from '../../src/data/games/turnRules';
import { applyGuessCommand } from '../../src/guessing/board/applyGuessCommand';
import { isBoardSolved, restoreTileBoard } from '../../src/guessing/board/TileBoard';
import { seededRandom } from '../../src/random';
import { gameDrawingToMap, newGameDrawing, readGameDrawingMap } from '../../src/records/DrawingData';
import { documentPath } from '../../src/records/documentPath';
import { type GameData, readGameData } from '../../src/records/GameData';
import { readGuessRecord } from '../../src/records/GuessRecord';
import { matchDataToJson, newMatchData, readMatchData } from '../../src/records/MatchData';
import { newUserData, userDataToJson } from '../../src/records/UserData';
import { newWord } from '../../src/records/Word';
import { day, hour } from '../../src/state/durations';
import { readDrawingLibrary } from '../content/drawingLibrary';
import type { OpenCommit } from '../documents/Commits';
import {
  accountDeletion,
  askForDeletion,
  deletingAccounts,
  deletionDelayDays,
} from '../functions/deleteAccounts';
import type { FunctionTopic } from '../functions/Functions';
import { games } from '../functions/games';
import { matches } from '../functions/matches';
import { players } from '../functions/players';
import { Services } from '../Services';
import { withoutRobots } from '.';
import { answeringPlayers, robotGamePlay } from './robotGamePlay';
import { makeRobotGuess } from './robotGuess';
import { robotHousehold, settlingIn } from './robotHousehold';
import { isRobot, robotList } from './robotList';

const drawings = readDrawingLibrary();
let services: Services;
let clock: number;

beforeEach(() => {
  clock = Date.now();
  const robots = [robotHousehold, robotGamePlay({ random: seededRandom(7) })];
  const topics = [games, matches, players, ...robots];
  services = new Services({ topics, rules: {}, refuseUnindexed: true, clock: () => clock });
  services.runFirstJobs();
});
afterEach(() => services.close());

const wait = (seconds: number) => {
  for (let second = 0; second < seconds; second++) {
    clock += 1000;
    services.runJob(answeringPlayers);
  }
};
const write = <Answer>(work: (documents: OpenCommit) => Answer) => services.commits.run(work);
const read = (path: string[]) => services.store.get(path)?.data;

function draw(documents: OpenCommit, key: string): void {
  const { word, commands, canvasSize, drawingTime } = drawings.drawing('CAT')!;
  const drawing = newGameDrawing('', '', 'ada', { ...newWord(), word });
  const meta = { ...drawing.meta, canvasSize, drawingTime, endedAt: documents.now };
  documents.set(['drawings_v3', key], gameDrawingToMap({ ...drawing, id: key, commands, meta }));
}

function findMatch(playerId: string): GameData {
  write((documents) =>
    documents.set(
      ['matchmaking', playerId],
      matchDataToJson(newMatchData(playerId, playerId, `${playerId}-1`)),
    ),
  );
  wait(5);
  const match = readMatchData(read(['matchmaking', playerId])!);
  expect(match).toMatchObject({ matched: true, gameId: expect.any(String) });
  return readGameData(read(['games_v1', match.gameId!])!);
}

test('a lone player is matched within seconds and gets an answer to every turn, with a new word each time', () => {
  const ada = userDataToJson(newUserData('Ada', 'ada', 'ada', undefined));
  write((documents) => documents.set(['users', 'ada'], ada));
  let game = findMatch('ada');
  write((documents) => draw(documents, 'ada-1'));
  const opponent = opponentIdOf(game, 'ada');
  expect(read(['users', opponent])).toMatchObject({ title: 'Robot' });
  expect(canvasStateOf(game, 'ada')).toBe('guess');

  const seen = new Set<string>();
  const words: string[] = [];
  let drawings = 1;
  for (let turn = 0; turn < 75; turn++) {
    const state = canvasStateOf(game, 'ada');
    seen.add(state);
    write((documents) => {
      const now = documents.now;
      const key = `ada-${drawings + 1}`;
      if (state === 'draw') {
        drawings += 1;
        draw(documents, key);
      }
      const moved =
        state === 'draw'
          ? sentDrawing(game, 'ada', key, now)
          : state === 'guess'
            ? finishedGuess(game, 'ada', true, now)
            : watchedPlayback(game, 'ada', now);
      if (state === 'guess') {
        const drawing = readGameDrawingMap(documents.get(['drawings_v3', drawingToGuess(game, 'ada')!]));
        words.push(drawing.meta.word.word);
      }
      if (state === 'playback') expectReplayable(documents, game, opponent);
      documents.update(documentPath('games_v1', game.id), gameChanges(game, moved!));
    });
    wait(75);
    game = readGameData(read(['games_v1', game.id])!);
    expect(canvasStateOf(game, 'ada'), `after turn ${turn}`).not.toBe('wait');
  }
  expect([...seen].sort()).toEqual(['draw', 'guess', 'playback']);
  expect(new Set(words).size).toBe(words.length);
});

function expectReplayable(documents: OpenCommit, game: GameData, guesserId: string): void {
  const key = game.canvasData.ada!.currentDrawingKey!;
  const record = readGuessRecord(documents.get(['drawings_v3', key, 'guess_records', guesserId])!);
  const board = record.commands.reduce(
    (current, command) => applyGuessCommand(current, command)?.board ?? current,
    restoreTileBoard(record.word, record.tileSet),
  );
  expect(isBoardSolved(board)).toBe(record.result?.guessed);
}

test('two waiting players are matched with each other, but not after one has blocked the other', () => {
  const request = (id: string, playerId: string) =>
    write((documents) =>
      documents.set(['matchmaking', id], matchDataToJson(newMatchData(id, playerId, `drawing-${id}`))),
    );
  request('a', 'ada');
  request('b', 'bo');
  const match = readMatchData(read(['matchmaking', 'a'])!);
  expect(match).toMatchObject({ matched: true, opponentId: 'bo' });
  const path = ['games_v1', match.gameId!];
  const game = readGameData(read(path)!);
  expect(['ada', 'bo'].map((playerId) => canvasStateOf(game, playerId))).toEqual(['guess', 'guess']);
  expect(drawingToGuess(game, 'ada')).toBe('drawing-b');

  write((documents) => documents.update(path, [[['status'], 'blocked']]));
  request('a2', 'ada');
  request('b2', 'bo');
  expect(read(['matchmaking', 'a2'])).toMatchObject({ matched: false });
});

test('robots also come when a player has taken the name of one, or while their accounts are being deleted', () => {
  const { id, name } = robotList[0]!;
  write((documents) => {
    askForDeletion(documents, id);
    documents.delete(['users', id]);
    documents.set(['users', 'ada'], userDataToJson(newUserData('Ada', 'ada', name, undefined)));
  });
  services.runJob(settlingIn);
  expect(read(['users', id])).toMatchObject({ title: 'Robot' });
  expect(read(['deletion_requests', id])).toBeUndefined();
});

test('who plays with all robots is left to other people for an hour', () => {
  write((documents) => draw(documents, 'ada-1'));
  const opponents = robotList.map(() => opponentIdOf(findMatch('ada'), 'ada'));
  expect(new Set(opponents).size).toBe(robotList.length);
  const look = (playerId: string) =>
    write((documents) => {
      const request = newMatchData(playerId, playerId, `${playerId}-1`);
      documents.set(['matchmaking', playerId], matchDataToJson({ ...request, createdAt: documents.now }));
    });
  look('ada');
  wait(60);
  look('bo');
  expect(read(['matchmaking', 'ada'])).toMatchObject({ opponentId: 'bo' });
  look('ada');
  wait(60);
  expect(read(['matchmaking', 'ada'])).toMatchObject({ matched: false });
  clock += hour;
  wait(1);
  expect(read(['matchmaking', 'ada'])).toMatchObject({ matched: true });
});

test('robots give up a drawing that is missing, so that the game goes on', () => {
  const game = findMatch('ada');
  wait(60);
  expect(canvasStateOf(readGameData(read(['games_v1', game.id])!), 'ada')).toBe('playback');
});

test.each(['', 'X'.repeat(100_000)])("a word that doesn't fit the board is given up at once", (word) => {
  expect(makeRobotGuess(word, 1000, Math.random)).toMatchObject({ guessed: false });
});

test('robots that are switched off are gone after a week; if they are back before, their games go on', () => {
  const dataDir = mkdtempSync(join(tmpdir(), 'robots-'));
  const restart = (robots: readonly FunctionTopic[]) => {
    services.close();
    const topics = [games, matches, accountDeletion, ...robots];
    services = new Services({ topics, rules: {}, refuseUnindexed: true, dataDir, clock: () => clock });
    services.runFirstJobs();
  };
  const robots = [robotHousehold, robotGamePlay()];
  restart(robots);
  const { id, players } = findMatch('ada');
  const robot = players.find(isRobot)!;
  const game = () => readGameData(read(['games_v1', id])!);
  const move = (change: (game: GameData, now: Timestamp) => GameData | undefined) =>
    write((documents) => {
      const moved = change(game(), documents.now)!;
      documents.update(documentPath('games_v1', id), gameChanges(game(), moved));
    });
  write((documents) => draw(documents, 'ada-1'));
  wait(60);

  restart(withoutRobots());
  expect(read(['users', robot])).toMatchObject({ suspended: true });
  expect(read(['presence', robot])).toMatchObject({ status: 'offline' });
  move((before, now) => watchedPlayback(before, 'ada', now));
  move((before, now) => finishedGuess(before, 'ada', true, now));
  expect(canvasStateOf(game(), robot)).toBe('playback');

  restart(robots);
  wait(60);
  expect(read(['users', robot])).toMatchObject({ suspended: false });
  expect(canvasStateOf(game(), robot)).not.toBe('playback');

  restart(withoutRobots());
  clock += (deletionDelayDays + 1) * day;
  while (services.runJob(deletingAccounts));
  expect([read(['users', robot]), read(['games_v1', id])]).toEqual([undefined, undefined]);
  rmSync(dataDir, { recursive: true });
});
