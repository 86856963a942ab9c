import { expect, test } from 'vitest';
import type { StoredMap, WriteMap } from '../../src/backend/Documents';
import { Timestamp } from '../../src/backend/Timestamp';
import { sentDrawing } from '../../src/data/games/turnRules';
import { gameDataToJson, newGameData } from '../../src/records/GameData';
import { matchDataToJson, newMatchData } from '../../src/records/MatchData';
import { newUserData, userDataToJson } from '../../src/records/UserData';
import { startTestServer } from '../testing/testServer';
import { matches } from './matches';
import { players } from './players';

test('drawings, received drawings and guesses are counted once per turn', async () => {
  const server = await startTestServer();
  const { commits } = server.services;
  const set = (path: string[], data: WriteMap) => commits.run((commit) => commit.set(path, data));
  const statsOf = (id: string) => commits.run((commit) => commit.get(['users', id])?.stats as StoredMap);
  for (const id of ['ada', 'bob']) set(['users', id], userDataToJson(newUserData('', id, id, '')));

  const game = newGameData('ada', 'bob', 'friends');
  const sent = sentDrawing(game, 'ada', 'd1', game.createdAt) ?? game;
  // A request that is sent again after a lost connection must count only once.
  for (const _ of [1, 2]) {
    set(['drawings_v3', 'd1'], { id: 'd1', pid: 'ada' });
    set(['games_v1', game.id], gameDataToJson(sent));
    set(['drawings_v3', 'd1', 'guess_records', 'bob'], { pid: 'bob', result: { guessed: true } });
  }
  expect(statsOf('ada')).toEqual({ drawings: 1, games: 1, drawingsGuessed: 1 });
  expect(statsOf('bob')).toEqual({ games: 1, drawingsReceived: 1, guessing: 1, guessSuccess: 1 });
  const cohort = commits.run((commit) => commit.get(['player_cohorts', 'ada']));
  expect(cohort).toMatchObject({ retention: 'new', activity: 'low' });
  await server.close();
});

test("banned and suspended players can't be found or matched", async () => {
  const server = await startTestServer({ topics: [players, matches] });
  const phone = await server.connect();
  const { uid } = await phone.accounts.signInAnonymously();
  const standings: Readonly<Record<string, StoredMap>> = {
    zoe1: { suspended: true },
    zoe2: { playerBanData: { banned: true } },
    zoe3: {},
  };
  server.services.commits.run((documents) => {
    for (const [id, standing] of Object.entries(standings)) {
      documents.set(['users', id], { ...userDataToJson(newUserData('', id, id, '')), ...standing });
      documents.set(['matchmaking', id], matchDataToJson(newMatchData(id, id, 'd')));
    }
    documents.set(['matchmaking', uid], matchDataToJson(newMatchData(uid, uid, 'd')));
  });
  const found = JSON.parse(String(await phone.functions.call('searchPlayers', { name: 'zoe', limit: 9 })));
  expect(found.data.map((entry: { userData: StoredMap }) => entry.userData.id)).toEqual(['zoe3']);
  const match = server.services.store.get(['matchmaking', uid]);
  expect(match?.data).toMatchObject({ matched: true, opponentId: 'zoe3' });
  await server.close();
});

test('players are found by their display name in any case, also after changing it', async () => {
  const server = await startTestServer({ topics: [players] });
  const phone = await server.connect();
  await phone.accounts.signInAnonymously();
  const { commits } = server.services;
  const names = {
    a: 'McDonald Duck',
    b: 'Élodie',
    c: 'ليلى',
    d: '小明',
    e: '',
    f: 'Rene\u0301',
    g: 'Chloe\u0301',
  };
  commits.run((documents) => {
    for (const [id, name] of Object.entries(names))
      documents.set(['users', id], userDataToJson(newUserData(name, id, `player${id}`, '')));
  });
  // An earlier release has stored this name as it was typed.
  commits.run((documents) => documents.set(['player_search', 'g'], { name: 'chloe\u0301' }));
  const find = async (name: string): Promise<string[]> =>
    JSON.parse(String(await phone.functions.call('searchPlayers', { name, limit: 9 }))).data.map(
      (entry: { userData: StoredMap }) => entry.userData.id,
    );
  const cases = { 'mcdonald d': ['a'], élo: ['b'], ÉLODIE: ['b'], ليل: ['c'], 小: ['d'], playera: ['a'] };
  for (const [text, ids] of Object.entries(cases)) await expect(find(text), text).resolves.toEqual(ids);
  for (const [text, id] of Object.entries({ élodie: 'b', rené: 'f', chloé: 'g' })) {
    for (const typed of [text, text.normalize('NFD')]) await expect(find(typed), text).resolves.toEqual([id]);
  }
  commits.run((documents) => documents.update(['users', 'a'], { display_name: 'Donald' }));
  await expect(find('mcd')).resolves.toEqual([]);
  await expect(find('donald')).resolves.toEqual(['a']);
  await server.close();
});

test('the players who were here last are recommended, however many opponents were here after them', async () => {
  const server = await startTestServer({ topics: [players] });
  const phone = await server.connect();
  const { uid } = await phone.accounts.signInAnonymously();
  const ids = Array.from({ length: 60 }, (_, at) => `player${at}`);
  const strangers = new Set(['player40', 'player41', 'player55']);
  server.services.commits.run((documents) => {
    for (const [at, id] of ids.entries()) {
      // Some were here at the same moment.
      const last_seen = new Timestamp(documents.now.seconds - Math.floor(at / 4));
      documents.set(['users', id], userDataToJson(newUserData('', id, id, '')));
      documents.set(['presence', id], { status: 'offline', last_seen });
      if (!strangers.has(id)) documents.set(['games_v1', id], { players: [uid, id] });
    }
  });
  const answer = await phone.functions.call('recommendedFriends', { fbFriends: [], excludes: [], count: 3 });
  const shown = JSON.parse(String(answer)).data.map((entry: { userData: StoredMap }) => entry.userData.id);
  expect(new Set(shown)).toEqual(strangers);
  await server.close();
});
