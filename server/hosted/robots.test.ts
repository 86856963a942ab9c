import { afterAll, beforeAll, expect, test } from 'vitest';
import type { Timestamp } from '../../src/backend/Timestamp';
import { gameChanges } from '../../src/data/games/gameChanges';
import { canvasStateOf, finishedGuess, opponentIdOf } from '../../src/data/games/turnRules';
import { newGroupRecord } from '../../src/data/groups/createGroup';
import { newGroupMember } from '../../src/data/groups/recordStep';
import { gameDrawingToMap, newGameDrawing } from '../../src/records/DrawingData';
import { documentPath } from '../../src/records/documentPath';
import { readGameData } from '../../src/records/GameData';
import { groupShape } from '../../src/records/groups/Group';
import { groupMemberShape } from '../../src/records/groups/GroupMember';
import { matchDataToJson, newMatchData } from '../../src/records/MatchData';
import { topics } from '../functions';
import { allRobotTopics } from '../robots';
import { drawFromLibrary } from '../robots/robotDrawing';
import { isRobot, robotList } from '../robots/robotList';
import { startHostedGame } from '../testing/hosted/startHostedGame';
import { runDueJobs } from './runDueJobs';
import { runRobotPlan } from './runRobotPlan';

let game: Awaited<ReturnType<typeof startHostedGame>>;
let late = 0;
beforeAll(async () => {
  game = await startHostedGame({
    topics: [...topics, ...allRobotTopics()],
    clock: () => Date.now() + late,
  });
});
afterAll(() => game.close());

const wait = async (minutes: number) => {
  for (let minute = 0; minute < minutes; minute++) {
    late += 60_000;
    await runDueJobs(game.commits);
  }
};
const stored = async (...path: string[]) => (await game.commits.run(({ commit }) => commit.get(path))).answer;

const lookForMatch = (id: string, playerId: string) =>
  game.commits.run(({ commit }) => {
    const sheet = (word: Parameters<typeof newGameDrawing>[3]) => newGameDrawing('', '', playerId, word);
    const drawing = drawFromLibrary('CAT', commit.now, sheet);
    commit.set(['drawings_v3', drawing.id], gameDrawingToMap(drawing));
    commit.set(['matchmaking', id], matchDataToJson(newMatchData(id, playerId, drawing.id)));
  });

test('a lone player is matched with a robot, and gets an answer', async () => {
  await lookForMatch('m', 'ada');
  await wait(3);
  const gameId = String((await stored('matchmaking', 'm'))?.gameId);
  const before = readGameData((await stored('games_v1', gameId))!);
  expect(await stored('users', opponentIdOf(before, 'ada'))).toMatchObject({ title: 'Robot' });
  expect(before.canvasData.ada?.state).toBe('playback');
  expect(canvasStateOf({ ...before, turn: 'ada' }, 'ada')).toBe('playback');
  await game.commits.run(({ commit }) => {
    const after = finishedGuess(before, 'ada', true, commit.now)!;
    commit.update(documentPath('games_v1', gameId), gameChanges(before, after));
  });
  await wait(2);
  const after = readGameData((await stored('games_v1', gameId))!);
  expect(after.updatedAt.compare(before.updatedAt)).toBeGreaterThan(0);
});

test("a player who looks for a match doesn't wait for the next minute", async () => {
  await lookForMatch('soon', 'bo');
  const planned = (await stored('robots', 'games', 'plans', 'soon'))?.at as Timestamp;
  await runRobotPlan(game.commits, 'soon', planned.toMillis());
  expect(await stored('matchmaking', 'soon')).toMatchObject({ matched: true });
});

test('players who look for a match at the same time play with each other', async () => {
  await Promise.all(['cleo', 'dan'].map((playerId) => lookForMatch(`by ${playerId}`, playerId)));
  expect(await stored('matchmaking', 'by cleo')).toMatchObject({ matched: true, opponentId: 'dan' });
});

test('a match needs the same number of reads however many games the robots have', async () => {
  const match = async (id: string) => {
    await lookForMatch(id, id);
    const planned = (await stored('robots', 'games', 'plans', id))?.at as Timestamp;
    const reads = await game.countReads(() => runRobotPlan(game.commits, id, planned.toMillis()));
    expect(await stored('matchmaking', id)).toMatchObject({ matched: true });
    return reads;
  };
  const before = await match('first');
  const { store } = game.commits.game;
  for (const { id: robot } of robotList) {
    const batch = store.batch();
    for (let at = 0; at < 300; at++) {
      const players = [`player${at}`, robot];
      batch.set(store.doc(`games_v1/${robot}-${at}`), { players, status: 'active' });
    }
    await batch.commit();
  }
  expect(await match('second')).toBe(before);
  const gameId = String((await stored('matchmaking', 'second'))?.gameId);
  const { players } = readGameData((await stored('games_v1', gameId))!);
  expect(await stored('users', players.find(isRobot)!, 'games', 'gameList')).toBeUndefined();
});

test('robots accept invitations to a group and draw on its canvases', async () => {
  await game.commits.run(({ commit }) => {
    const group = newGroupRecord('owls', 'ada', { type: 'private', name: 'Owls' });
    const invitedIds = ['house-inkybot'];
    commit.set(['groups', 'owls'], groupShape.write({ ...group, memberIds: ['ada'], invitedIds }));
    commit.set(['groups', 'owls', 'members', 'ada'], groupMemberShape.write(newGroupMember('ada', 'owner')));
  });
  await wait(4);
  expect(await stored('groups', 'owls')).toMatchObject({ memberIds: ['ada', 'house-inkybot'] });
  const slots = await game.commits.run(({ commit }) =>
    commit.query({ collection: ['groups', 'owls', 'slots'] }),
  );
  expect(slots.answer.map(({ data }) => data.state).sort()).toEqual(['empty', 'empty', 'guess']);
});
