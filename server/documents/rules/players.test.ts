import { afterAll, beforeAll, expect, test } from 'vitest';
import type { Backend } from '../../../src/backend/Backend';
import type { WriteMap } from '../../../src/backend/Documents';
import { newSpotlightEntry, spotlightShape } from '../../../src/records/SpotlightEntry';
import { newUserData, userDataToJson } from '../../../src/records/UserData';
import { startTestServer, type TestServer } from '../../testing/testServer';

let server: TestServer;
let owner: Backend;
let other: Backend;
beforeAll(async () => {
  server = await startTestServer();
  [owner, other] = [await server.connect(), await server.connect()];
  await owner.accounts.signInAnonymously();
  await other.accounts.signInAnonymously();
});
afterAll(() => server.close());

const idOf = (phone: Backend) => phone.accounts.currentUser.uid;
const refused = { code: 'permission-denied' };

test('players can create and change only their own public record, without its counters and bans', async () => {
  const id = idOf(owner);
  const record = userDataToJson(newUserData('Ada', id, 'ada', ''));
  const wrong: WriteMap[] = [
    { ...record, level: 9 },
    { ...record, stats: { games: 99 } },
    { ...record, name: 'Not A Name' },
    { ...record, email: 'ada@example.org' },
    { ...record, photo: 'javascript:alert(1)' },
  ];
  for (const data of wrong)
    await expect(owner.documents.set(['users', id], data)).rejects.toMatchObject(refused);
  await expect(other.documents.set(['users', id], record)).rejects.toMatchObject(refused);
  await owner.documents.set(['users', id], record);
  await owner.documents.update(['users', id], [[['display_name'], 'Ada L.']]);
  for (const field of ['name', 'suspended', 'playerBanData']) {
    const change = owner.documents.update(['users', id], [[[field], null]]);
    await expect(change, field).rejects.toMatchObject(refused);
  }
  await expect(other.documents.get(['private_user', id])).rejects.toMatchObject(refused);
});

test('only the artist can add a drawing to Spotlight; others can only add their own view or reaction', async () => {
  const [ownerId, otherId] = [idOf(owner), idOf(other)];
  server.services.commits.run((commit) => commit.set(['drawings_v3', 'd1'], { id: 'd1', pid: ownerId }));
  const path = ['spotlight', 'd1'];
  const entryOf = (playerId: string) => spotlightShape.write(newSpotlightEntry('d1', playerId));
  await expect(other.documents.set(path, entryOf(otherId))).rejects.toMatchObject(refused);
  const withFans = { ...entryOf(ownerId), viewers: { [otherId]: '😍' } };
  await expect(owner.documents.set(path, withFans)).rejects.toMatchObject(refused);
  await owner.documents.set(path, entryOf(ownerId));
  await other.documents.update(path, [[['viewers', otherId], '😍']]);
  for (const change of [[['viewers', ownerId], '💩'] as const, [['playerId'], otherId] as const]) {
    await expect(other.documents.update(path, [change])).rejects.toMatchObject(refused);
  }
  await expect(other.documents.delete(path)).rejects.toMatchObject(refused);
  await owner.documents.delete(path);
});
