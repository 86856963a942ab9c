import { afterAll, beforeAll, expect, test } from 'vitest';
import type { Backend } from '../../src/backend/Backend';
import type { WriteMap } from '../../src/backend/Documents';
import { collections } from '../../src/records/collections';
import type { Owner } from '../../src/records/DocumentKind';
import { startTestServer, type TestServer } from '../testing/testServer';
import { accountPages } from './accountPages';
import { accountDeletion, daysToThink, deletingAccounts } from './deleteAccounts';

let server: TestServer;
let phone: Backend;
let playerId: string;
let daysPassed = 0;
beforeAll(async () => {
  const clock = () => Date.now() + daysPassed * 86_400_000;
  server = await startTestServer({ topics: [accountPages, accountDeletion], clock });
  phone = await server.connect();
  playerId = (await phone.accounts.signInAnonymously()).uid;
});
afterAll(() => server.close());

/** One document of each kind that can be a player's, so that no new kind is ever forgotten. */
function everyKind(): Array<[path: string[], data: WriteMap]> {
  const owned = Object.entries(collections).filter(
    ([name, { owner }]) => owner !== 'nobody' && name !== 'deletion_requests',
  );
  return owned.map(([name, { owner }]: [string, { owner: Owner }]) => {
    const path = name.split('/').flatMap((part, at, parts) => {
      const isNamed = (owner === 'root' && at === 0) || (owner === 'id' && at === parts.length - 1);
      return [part, isNamed ? playerId : 'x'];
    });
    return [path, typeof owner === 'object' ? { [owner.field[0]!]: playerId } : {}];
  });
}

const ask = (page: string, init?: RequestInit) => {
  const token = server.services.accounts.proofs.issue({ playerId });
  return fetch(`${server.url}/backend/data/${page}&t=${token}`, init);
};
const runJob = () => server.services.runJob(deletingAccounts);
const stored = (path: string[]) => server.services.store.get(path)?.data;

test('the copy holds everything of a player, and a week after asking nothing is left', async () => {
  const { commits, files, events } = server.services;
  const documents = everyKind();
  commits.run((commit) => {
    for (const [path, data] of documents) commit.set(path, data);
    commit.set(['games_v1', 'x', 'chat', 'answer'], { m_from: 'bob' });
    const memberIds = ['bob', playerId, 'eve'];
    commit.set(['groups', 'ours'], { memberIds, moderatorIds: ['eve'], ownerIds: [playerId] });
    commit.set(['groups', 'ours', 'quest', 'q'], { playerContribution: { bob: 5, [playerId]: 3 } });
    commit.set(['drawings_v3', 'shared'], { pid: playerId, sid: 'slot', gid: 'group' });
    for (let at = 0; at < 600; at++) commit.set(['drawings_v3', `d${at}`], { pid: playerId });
  });
  const picture = { contentType: 'image/png', cacheControl: 'private', bytes: Buffer.from('x') };
  const kept = 'game/drawings//shared.png';
  for (const path of [`profile/avatar/${playerId}.png`, 'game/drawings//d1.png', kept]) {
    files.put(playerId, path, picture);
  }
  events.write({ at: 1, player: playerId, destination: 'analytics', name: 'start', properties: '{}' });

  const copy = await (await ask('data_copy?')).json();
  expect(Object.keys(copy.documents)).toEqual(
    expect.arrayContaining(documents.map(([path]) => path.join('/'))),
  );
  expect(copy).toMatchObject({ account: { uid: playerId }, events: [{ name: 'start' }] });
  expect(copy.files).toHaveLength(3);

  await ask('request?action=del', { method: 'POST', body: new URLSearchParams({ answer: 'delete' }) });
  daysPassed = daysToThink - 1;
  runJob();
  expect(stored(['users', playerId])).toBeDefined();
  daysPassed = daysToThink + 1;
  for (let run = 0; run < 5; run++) runJob();

  expect(server.services.store.ownedBy(playerId)).toEqual([]);
  for (const [path] of documents) expect(stored(path), path.join('/')).toBeUndefined();
  expect(stored(['games_v1', 'x', 'chat', 'answer'])).toBeUndefined();
  expect(stored(['drawings_v3', 'shared'])).toEqual({ pid: '', sid: 'slot', gid: 'group' });
  const group = { memberIds: ['bob', 'eve'], moderatorIds: ['eve'], ownerIds: ['eve'] };
  expect(stored(['groups', 'ours'])).toEqual(group);
  expect(stored(['groups', 'ours', 'quest', 'q'])).toEqual({ playerContribution: { bob: 5 } });
  expect(files.copyOf(playerId)).toEqual([]);
  expect(files.addressOf(kept)).toBeTruthy();
  expect(events.copyOf(playerId, 1)).toEqual([]);
  const own = phone.documents.get(['users', playerId]);
  await expect(own).rejects.toMatchObject({ code: 'unauthenticated' });
});
