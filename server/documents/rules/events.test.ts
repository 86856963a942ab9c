import { afterAll, beforeAll, expect, test } from 'vitest';
import type { Backend } from '../../../src/backend/Backend';
import { increment } from '../../../src/backend/Documents';
import { Timestamp } from '../../../src/backend/Timestamp';
import { eventProgressShape } from '../../../src/records/events/EventRecord';
import { playerInventoryToJson } from '../../../src/records/PlayerInventory';
import { noPowerups } from '../../../src/records/PowerupCounts';
import { startTestServer, type TestServer } from '../../testing/testServer';

let server: TestServer;
let phone: Backend;
let playerId: string;
beforeAll(async () => {
  server = await startTestServer();
  phone = await server.connect();
  playerId = (await phone.accounts.signInAnonymously()).uid;
  const hour = 3600;
  const now = Timestamp.now().seconds;
  const event = (id: string, start: number) => ({
    version: 1,
    start: new Timestamp(now + start),
    end: new Timestamp(now + start + 2 * hour),
    id,
    status: 'active',
    title: 'Rush',
    type: 'guess_word',
    assets: { titleImg: '', collectibleImg: '', ftueImg1: '', ftueImg2: '', thumbImg: '', bgImg: '' },
    data: {
      collectible: { id: 'token', name: 'Token' },
      levels: ['1', '2', '3'].map((level) => ({ collect_ts: [30, 20, 10], drawing_id: level, timeout: 40 })),
      milestones: { 5: { rewards: { coins: 10 } } },
      num_levels: 3,
      reward: { coins: 50 },
    },
  });
  server.services.commits.run((documents) => {
    documents.set(['events', 'rush'], event('rush', -hour));
    documents.set(['events', 'coming'], event('coming', hour));
    const inventory = { coins: 0, colors: [], powerups: noPowerups };
    documents.set(['inventory', playerId], playerInventoryToJson(inventory));
  });
});
afterAll(() => server.close());

const at = (level: number, token: number, milestone = 0) =>
  eventProgressShape.write({ level, token, milestone, levelMilestone: 0 });

test.each([
  ['the first level', 'rush', undefined, at(1, 3), true],
  ['a level without a token', 'rush', at(1, 3), at(2, 3), true],
  ['a level that reaches a milestone', 'rush', at(1, 3), at(2, 6, 1), true, 10],
  ['a milestone without its reward', 'rush', at(1, 3), at(2, 6, 1), false],
  ['the reward of a milestone that another phone has reached', 'rush', at(1, 5, 1), at(2, 6, 1), false, 10],
  ['a skipped level', 'rush', at(1, 3), at(2, 2), true],
  ['the same level again', 'rush', at(1, 3), at(1, 3), false],
  ['two levels at once', 'rush', undefined, at(2, 3), false],
  ['more tokens than a level has', 'rush', undefined, at(1, 4), false],
  ["a milestone that isn't reached", 'rush', undefined, at(1, 3, 1), false],
  ['the last level, skipped', 'rush', at(2, 3), at(3, 2), false],
  ['a level after the last one', 'rush', at(3, 6, 1), at(4, 6, 1), false],
  ["an event that hasn't started", 'coming', undefined, at(1, 3), false],
  ['an unknown event', 'own', undefined, at(1, 3), false],
])('%s', async (_, eventId, before, after, isTaken, coins = 0) => {
  const path = ['private_user', playerId, 'events', eventId];
  server.services.commits.run((documents) => (before ? documents.set(path, before) : documents.delete(path)));
  const stored = phone.documents
    .batch()
    .set(path, after)
    .update(['inventory', playerId], { currency: { coins: increment(coins) } })
    .commit();
  if (isTaken) await stored;
  else await expect(stored).rejects.toMatchObject({ code: 'permission-denied' });
});
