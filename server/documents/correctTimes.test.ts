import { afterAll, beforeAll, expect, test } from 'vitest';
import type { Backend } from '../../src/backend/Backend';
import { valueAt } from '../../src/backend/shared/values';
import { Timestamp } from '../../src/backend/Timestamp';
import { sentDrawing } from '../../src/data/games/turnRules';
import { chatMessageToJson } from '../../src/records/ChatMessage';
import { gameDataToJson, newGameData } from '../../src/records/GameData';
import { matchDataToJson, newMatchData } from '../../src/records/MatchData';
import { newSpotlightEntry, spotlightShape } from '../../src/records/SpotlightEntry';
import { storeDrawing } from '../testing/finishedDrawing';
import { startTestServer, type TestServer } from '../testing/testServer';

let server: TestServer;
let phone: Backend;
beforeAll(async () => {
  server = await startTestServer();
  phone = await server.connect();
  await phone.accounts.signInAnonymously();
});
afterAll(() => server.close());

const day = 24 * 3_600_000;
const stored = (...path: string[]) => server.services.store.get(path)!.data;
const hoursAhead = (data: ReturnType<typeof stored>, ...field: string[]) => {
  const time = valueAt(data, field) as Timestamp;
  return Math.floor((time.toMillis() - Date.now()) / 3_600_000 + 0.5);
};

test("the times of a phone whose clock is ahead are corrected, so that they don't stay on top of others' lists", async () => {
  const me = phone.accounts.currentUser.uid;
  const { documents } = phone;
  storeDrawing(server, me, { id: 'd' });
  const late = Timestamp.fromMillis(Date.now() + 400 * day);
  const game = { ...newGameData(me, 'bob', 'friends'), id: 'game', createdAt: late };
  const begun = sentDrawing(game, me, 'd', late)!;
  await documents.set(['games_v1', 'game'], gameDataToJson(begun));
  const says = { type: 'text', senderId: me, text: 'Hi', time: late } as const;
  await documents.set(['games_v1', 'game', 'chat', 'm'], chatMessageToJson(says));
  await documents.set(['matchmaking', 'm'], {
    ...matchDataToJson(newMatchData('m', me, 'd')),
    createdAt: late,
  });
  await documents.set(['spotlight', 'd'], spotlightShape.write(newSpotlightEntry('d', me, late)));
  expect([
    hoursAhead(stored('games_v1', 'game'), 'updatedAt'),
    hoursAhead(stored('games_v1', 'game'), 'canvasData', me, 'updatedAt'),
    hoursAhead(stored('games_v1', 'game', 'chat', 'm'), 'm_time'),
    hoursAhead(stored('matchmaking', 'm'), 'createdAt'),
    hoursAhead(stored('spotlight', 'd'), 'expiryAt'),
  ]).toEqual([0, 0, 0, 0, 24]);
});

test('a time as a text or number becomes a time, and an earlier one stays', async () => {
  const me = phone.accounts.currentUser.uid;
  storeDrawing(server, me, { id: 'd' });
  const request = matchDataToJson(newMatchData('m', me, 'd'));
  const earlier = new Timestamp(1_700_000_000, 5000);
  for (const [id, createdAt, hours] of [
    ['text', '9999-01-01T00:00:00Z', 0],
    ['number', 5, 0],
    ['earlier', earlier, undefined],
  ] as const) {
    await phone.documents.set(['matchmaking', id], { ...request, id, createdAt });
    if (hours === undefined) expect(stored('matchmaking', id).createdAt).toEqual(earlier);
    else expect(hoursAhead(stored('matchmaking', id), 'createdAt')).toBe(hours);
  }
});

test("what a write doesn't change stays, even a wrong time of an older release", async () => {
  const me = phone.accounts.currentUser.uid;
  const game = newGameData('bob', me, 'friends');
  const late = Timestamp.fromMillis(Date.now() + 400 * day);
  const old = { ...sentDrawing(game, 'bob', 'd', late)!, createdAt: late };
  server.services.commits.run((documents) => documents.set(['games_v1', game.id], gameDataToJson(old)));
  await phone.documents.update(['games_v1', game.id], { status: 'blocked' });
  expect(stored('games_v1', game.id)).toMatchObject({ status: 'blocked', updatedAt: late });
});
