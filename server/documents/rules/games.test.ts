import { afterAll, beforeAll, expect, test } from 'vitest';
import type { Backend } from '../../../src/backend/Backend';
import type { Query } from '../../../src/backend/Documents';
import { sentDrawing } from '../../../src/data/games/turnRules';
import { chatMessageToJson } from '../../../src/records/ChatMessage';
import { gameDataToJson, newGameData } from '../../../src/records/GameData';
import { where } from '../../../src/records/where';
import { storeDrawing } from '../../testing/finishedDrawing';
import { startTestServer, type TestServer } from '../../testing/testServer';

let server: TestServer;
let ada: Backend;
let bob: Backend;
let eve: Backend;
beforeAll(async () => {
  server = await startTestServer({ refuseUnindexed: false });
  [ada, bob, eve] = [await server.connect(), await server.connect(), await server.connect()];
  for (const phone of [ada, bob, eve]) await phone.accounts.signInAnonymously();
});
afterAll(() => server.close());

const idOf = (phone: Backend) => phone.accounts.currentUser.uid;
const refused = { code: 'permission-denied' };

/** Creates a game of Ada and Bob with a message by Ada. */
function startGame(status: 'active' | 'blocked' = 'active') {
  const game = { ...newGameData(idOf(ada), idOf(bob), 'friends'), id: 'game' };
  const base = { type: 'text', senderId: idOf(ada), time: game.createdAt } as const;
  const message = chatMessageToJson({ ...base, text: 'secret' });
  server.services.commits.run((documents) => {
    documents.set(['games_v1', game.id], gameDataToJson({ ...game, status }));
    documents.set(['games_v1', game.id, 'chat', 'm'], message);
  });
  return { id: game.id, chat: ['games_v1', game.id, 'chat'] };
}

test("no query tells a player what others' documents contain, not even by an empty result", async () => {
  const { chat } = startGame();
  await ada.documents.set(['private_user', idOf(ada)], { featureData: { privateGroupsCreated: 5 } });
  const ask = (phone: Backend, query: Query) => phone.documents.query(query);
  for (const value of ['a', 'z']) {
    const words = { field: ['m_text'], is: '>=', value } as const;
    await expect(ask(eve, { collection: chat, where: [words] })).rejects.toMatchObject(refused);
    expect(await ask(bob, { collection: chat, where: [words] })).toHaveLength(value === 'a' ? 1 : 0);
  }
  const moreGroups = where('private_user', 'featureData.privateGroupsCreated', '>', 9);
  const wealth = { collection: ['private_user'], ids: [idOf(ada)], where: [moreGroups] };
  await expect(ask(eve, wealth)).rejects.toMatchObject(refused);
  const gamesOf = (phone: Backend): Query => ({
    collection: ['games_v1'],
    where: [{ field: ['players'], is: 'array-contains', value: idOf(phone) }],
  });
  await expect(ask(eve, gamesOf(ada))).rejects.toMatchObject(refused);
  expect(await ask(eve, gamesOf(eve))).toEqual([]);
});

test("players can't write messages for others or change their lists", async () => {
  const { id, chat } = startGame();
  const message = [...chat, 'm'];
  const list = ['users', idOf(ada), 'games', 'gameList'];
  await ada.documents.set(list, { gameIds: ['one', 'two'] });
  const write = bob.documents;
  await write.update(message, [[['reactions', idOf(bob)], '😍']]);
  await write.update(list, [[['gameIds'], ['one', 'two', id]]]);
  const attempts = [
    write.update(message, [[['m_text'], 'changed']]),
    write.delete(message),
    write.set([...chat, 'n'], { m_from: idOf(ada), m_text: 'forged' }),
    write.set(list, { gameIds: ['one', 'one', 'two', id] }),
    write.set(list, { gameIds: ['one', 'two', id, id] }),
    write.set(['drawings_v3', 'd'], { id: 'd', pid: idOf(bob), db: 'nothing to open' }),
  ];
  for (const attempt of attempts) await expect(attempt).rejects.toMatchObject(refused);
});

test("a blocked player can't start a new game", async () => {
  const { id } = startGame('blocked');
  await expect(bob.documents.delete(['games_v1', id])).rejects.toMatchObject(refused);
  storeDrawing(server, idOf(bob), { id: 'd' });
  const game = newGameData(idOf(bob), idOf(ada), 'friends');
  const sent = gameDataToJson(sentDrawing(game, idOf(bob), 'd', game.createdAt) ?? game);
  await expect(bob.documents.set(['games_v1', game.id], sent)).rejects.toMatchObject({
    message: expect.stringContaining('blocked'),
  });
});
