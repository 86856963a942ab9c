import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { Timestamp } from '../../src/backend/Timestamp';
import { GamesRepository } from '../../src/data/games/GamesRepository';
import { newCanvas } from '../../src/data/groups/canvasRules';
import { newGroupRecord } from '../../src/data/groups/createGroup';
import { gameDataToJson, newGameData } from '../../src/records/GameData';
import { groupShape } from '../../src/records/groups/Group';
import { groupSlotShape } from '../../src/records/groups/GroupSlot';
import { matchDataToJson, newMatchData } from '../../src/records/MatchData';
import { expectLog } from '../testing/expectLog';
import { startHostedGame } from '../testing/hosted/startHostedGame';
import { runDueJobs } from './runDueJobs';
import { TransactionReads } from './TransactionReads';

/** What a project does for one player must neither cost more nor go wrong when there are many others. */

let game: Awaited<ReturnType<typeof startHostedGame>>;
beforeAll(async () => {
  const playersOf = async (_provider: string, ids: readonly string[]) =>
    Object.fromEntries(ids.map((id) => [id, id]));
  const nothing = async () => {};
  game = await startHostedGame({
    project: { playersOf, deleteAccount: nothing, dismiss: nothing, removeFile: nothing },
  });
});
afterAll(() => game.close());

async function store(documents: ReadonlyArray<readonly [path: string, data: object]>): Promise<void> {
  const { store } = game.commits.game;
  for (let at = 0; at < documents.length; at += 500) {
    const batch = store.batch();
    for (const [path, data] of documents.slice(at, at + 500)) batch.set(store.doc(path), data);
    await batch.commit();
  }
}
const stored = async (...path: string[]) => (await game.commits.run(({ commit }) => commit.get(path))).answer;

const request = (id: string) =>
  game.commits.run(({ commit }) =>
    commit.set(['matchmaking', id], matchDataToJson(newMatchData(id, `by-${id}`, `drawn-${id}`))),
  );

test('nobody gets an opponent whom somebody else was faster to find', async () => {
  await request('wanted');
  const { peek } = TransactionReads.prototype;
  vi.spyOn(TransactionReads.prototype, 'peek').mockImplementationOnce(async function (
    this: TransactionReads,
    query,
  ) {
    const found = await peek.call(this, query);
    await game.commits.game.store.doc('matchmaking/wanted').update({ matched: true });
    return found;
  });
  await request('late');
  expect(await stored('matchmaking', 'late')).toMatchObject({ matched: false });
  await game.commits.run(({ commit }) => commit.delete(['matchmaking', 'late']));
});

test('a player finds an opponent with the same number of reads however many are waiting', async () => {
  const match = async (one: string, other: string) => {
    await request(one);
    const reads = await game.countReads(() => request(other));
    expect(await stored('matchmaking', other)).toMatchObject({ matched: true, opponentId: `by-${one}` });
    return reads;
  };
  /** Leaves requests of suspended players, who can't be found. */
  const leave = (from: number, to: number) =>
    store(
      Array.from({ length: to - from }, (_, at) => `late${from + at}`).flatMap((id) => [
        [`users/${id}`, { id, name: id, suspended: true }],
        [`matchmaking/${id}`, { ...newMatchData(id, id, id), createdAt: new Date(Date.now() - 60_000) }],
      ]),
    );
  await leave(0, 30);
  const before = await match('a', 'b');
  await leave(30, 230);
  expect(await match('c', 'd')).toBe(before);
});

test('what nobody needs any more is deleted, however much it is', async () => {
  const news = (at: number, days: number) => {
    const time = new Date(Date.now() - days * 86_400_000);
    return [`inbox/${days}-${at}`, { id: `${at}`, playerId: 'away', type: 'groupInvite', time }] as const;
  };
  await store([...Array(1000).keys()].flatMap((at) => (at < 2 ? [news(at, 6), news(at, 8)] : [news(at, 8)])));
  await runDueJobs(game.commits);
  const { answer } = await game.commits.run(({ commit }) => commit.query({ collection: ['inbox'] }));
  expect(answer.map(({ id }) => id)).toEqual(['6-0', '6-1']);
});

test('players with many games, and groups with many drawings, are deleted completely', async () => {
  const games = Array.from({ length: 60 }, (_, at) => newGameData('leaver', `left${at}`, 'friends'));
  const drawings = ['groups', 'old', 'slots', 's', 'guess_data'];
  await game.commits.run(({ commit }) => {
    for (const one of games) {
      commit.set(['games_v1', one.id], gameDataToJson(one));
      commit.set(['games_v1', one.id, 'chat', 'hello'], { m_from: 'leaver' });
    }
    commit.set(['deletion_requests', 'leaver'], { askedAt: new Timestamp(0) });
    const group = newGroupRecord('old', 'owner', { type: 'private', name: 'Club' });
    commit.set(['groups', 'old'], groupShape.write(group));
    commit.set(drawings.slice(0, 4), groupSlotShape.write({ ...newCanvas('old'), id: 's' }));
  });
  await store(Array.from({ length: 450 }, (_, at) => [`${drawings.join('/')}/${at}`, {}]));
  await store(Array.from({ length: 250 }, (_, at) => [`files/${at}`, { path: `${at}`, player: 'leaver' }]));
  await game.commits.run(({ commit }) => commit.delete(['groups', 'old']));
  await runDueJobs(game.commits);
  expect(await stored('deletion_requests', 'leaver')).toBeUndefined();
  expect(await stored('files', '249')).toBeUndefined();
  expect(await stored('games_v1', games.at(-1)!.id, 'chat', 'hello')).toBeUndefined();
  expect(await stored(...drawings, '449')).toBeUndefined();
});

test("canvases whose turn can't be ended don't hold up those of other groups", async () => {
  expectLog('error', 'The job end canvas turns failed');
  const whole = { groupId: 'gone', slotId: 's' };
  await store(
    Array.from({ length: 130 }, (_, at) => [
      `canvas_deadlines/${at}`,
      { dueAt: new Date(at), ...(at === 129 && whole) },
    ]),
  );
  await runDueJobs(game.commits);
  expect([await stored('canvas_deadlines', '129'), await stored('canvas_deadlines', '0')]).toEqual([
    undefined,
    expect.anything(),
  ]);
});

test('a player archives a hundred idle games at once', async () => {
  const games = Array.from({ length: 100 }, (_, at) => newGameData('eve', `idle${at}`, 'friends'));
  await game.commits.run(({ commit }) => {
    for (const idle of games) commit.set(['games_v1', idle.id], gameDataToJson(idle));
  });
  const repository = new GamesRepository(game.connect('eve').documents, 'eve');
  const ids = games.map(({ id }) => id);
  await repository.setGamesArchived(ids, true);
  const archived = { gameSettings: { archiveGameSettings: { eve: true } } };
  expect(await stored('games_v1', ids.at(-1)!)).toMatchObject(archived);
});

test('a player with hundreds of games begins another one, and finds groups and players, with few reads', async () => {
  const last_seen = new Date();
  const many = Array.from({ length: 300 }, (_, at) => `many${at}`);
  await store(
    many.flatMap((id, at) => [
      [`groups/${id}`, groupShape.write(newGroupRecord(id, 'owner', { type: 'public', name: 'Club' }))],
      [`group_search/${id}`, { terms: ['c', 'cl', 'clu', 'club'], activeAt: at }],
      [`users/${id}`, { id, name: id }],
      [`presence/${id}`, { status: 'online', last_seen }],
    ]),
  );
  const { functions } = game.connect('ada');
  const begin = (opponentId: string) => {
    const begun = newGameData('ada', opponentId, 'friends');
    return game.commits.run(({ commit }) => commit.set(['games_v1', begun.id], gameDataToJson(begun)));
  };
  await store(
    Array.from({ length: 300 }, (_, at) => [
      `games_v1/known${at}`,
      // Includes most of those who were online last.
      { players: ['ada', `many${at + 80}`], createdBy: 'ada', status: 'active' },
    ]),
  );
  expect(await game.countReads(() => begin('new'))).toBeLessThan(30);
  await expect(begin('many99')).rejects.toMatchObject({ details: 'playing' });
  const calls = [
    ['onSearchGroups', { name: 'club', limit: 10 }],
    ['recommendedGroups', { count: 10, excludedGroups: [], fbFriends: [] }],
    ['recommendedFriends', { count: 10, excludes: [], fbFriends: [] }],
    ['recommendedFriends', { count: 10, excludes: [], fbFriends: many }],
  ] as const;
  for (const [name, request] of calls) {
    let shown = 0;
    const reads = await game.countReads(async () => {
      shown = JSON.parse(String(await functions.call(name, request))).data.length;
    });
    expect([name, shown]).toEqual([name, 10]);
    expect(reads, name).toBeLessThan(250);
  }
});
