import { expect, test, vi } from 'vitest';
import { Timestamp } from '../../src/backend/Timestamp';
import { sentDrawing } from '../../src/data/games/turnRules';
import { gameDataToJson, newGameData } from '../../src/records/GameData';
import { day } from '../../src/state/durations';
import { startTestServer } from '../testing/testServer';
import { deletingExpired } from './expiry';

test('the notification about a guess tells its result, whatever the streak is now', async () => {
  const server = await startTestServer();
  const phone = await server.connect();
  const { uid } = await phone.accounts.signInAnonymously();
  const heard: string[] = [];
  phone.messages.received.subscribe(({ body }) => heard.push(body ?? ''));
  const game = newGameData(uid, 'bob', 'friends');
  const canvas = { ...game.canvasData[uid]!, state: 'playback' as const, currentDrawingKey: 'd' };
  const played = { ...game, canvasData: { ...game.canvasData, [uid]: canvas } };
  for (const [guessed, streak] of [
    [true, 0],
    [false, 5],
  ] as const) {
    server.services.commits.run((documents) => {
      documents.set(['games_v1', game.id], gameDataToJson(game));
      documents.set(['drawings_v3', 'd', 'guess_records', 'bob'], { result: { guessed } });
    });
    server.services.commits.run((documents) =>
      documents.set(['games_v1', game.id], gameDataToJson({ ...played, streak })),
    );
  }
  await vi.waitFor(() => expect(heard.filter((text) => text.includes('your drawing'))).toHaveLength(2));
  expect(heard.filter((text) => text.includes('your drawing'))).toEqual([
    'Somebody has guessed your drawing. See how!',
    'Somebody could not guess your drawing. See how it went!',
  ]);
  await server.close();
});

test('a player is told once a day about a game that is deleted and started again and again', async () => {
  let daysPassed = 0;
  const server = await startTestServer({ clock: () => Date.now() + daysPassed * day });
  const phone = await server.connect();
  const { uid } = await phone.accounts.signInAnonymously();
  const heard: string[] = [];
  phone.messages.received.subscribe(({ body }) => heard.push(body ?? ''));
  const begin = (starterId: string) => {
    const game = sentDrawing(newGameData(starterId, uid, 'friends'), starterId, 'd', Timestamp.now())!;
    server.services.commits.run((documents) => documents.set(['games_v1', game.id], gameDataToJson(game)));
    return ['games_v1', game.id];
  };
  for (let count = 0; count < 3; count++) {
    const path = begin('eve');
    server.services.commits.run((documents) => documents.delete(path));
  }
  begin('bob');
  await vi.waitFor(() => expect(heard).toHaveLength(2));
  daysPassed = 2;
  server.services.runJob(deletingExpired);
  begin('eve');
  await vi.waitFor(() => expect(heard).toHaveLength(3));
  await server.close();
});

test('a player who is blocked in one game can go on in no other', async () => {
  const server = await startTestServer();
  const games = [newGameData('ada', 'bob', 'friends'), newGameData('bob', 'ada', 'friends')];
  const paths = games.map(({ id }) => ['games_v1', id]);
  server.services.commits.run((documents) => {
    for (const [at, game] of games.entries()) documents.set(paths[at]!, gameDataToJson(game));
  });
  server.services.commits.run((documents) => documents.update(paths[0]!, [[['status'], 'blocked']]));
  expect(server.services.store.get(paths[1]!)?.data.status).toBe('blocked');
  await server.close();
});
