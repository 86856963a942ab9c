import { afterAll, beforeAll, expect, test } from 'vitest';
import type { Backend } from '../../src/backend/Backend';
import type { WriteMap } from '../../src/backend/Documents';
import { Timestamp } from '../../src/backend/Timestamp';
import type { CollectionName } from '../../src/records/collections';
import { defaultQuest, questShape } from '../../src/records/groups/Quest';
import { startTestServer, type TestServer } from '../testing/testServer';
import { accountPages } from './accountPages';
import { accountDeletion, deletingAccounts, deletionDelayDays } from './deleteAccounts';
import { membership } from './groups/membership';

let server: TestServer;
let phone: Backend;
let playerId: string;
let daysPassed = 0;
beforeAll(async () => {
  const clock = () => Date.now() + daysPassed * 86_400_000;
  server = await startTestServer({ topics: [accountPages, accountDeletion, membership], clock });
  phone = await server.connect();
  playerId = (await phone.accounts.signInAnonymously()).uid;
});
afterAll(() => server.close());

/** The ids in the path of a document that belongs to a player, and the fields that make it theirs. */
type Owned = readonly [ids: readonly string[], data?: WriteMap];

/**
 * One document of each kind that can belong to a player, undefined for all others. The compiler asks for each new
 * kind.
 */
const ownedBy = (me: string): Readonly<Record<CollectionName, Owned | undefined>> => ({
  users: [[me]],
  'users/games': [[me, 'gameList']],
  private_user: [[me]],
  'private_user/events': [[me, 'event']],
  player_cohorts: [[me]],
  presence: [[me]],
  heartbeats: [[me]],
  inventory: [[me]],
  'inventory/purchases': [[me, 'purchase']],
  games_v1: [['x'], { players: [me, 'bob'] }],
  'games_v1/chat': [['x', 'message'], { m_from: me }],
  'games_v1/chat_logs': [['x', me]],
  matchmaking: [['match'], { createdBy: me }],
  drawings_v3: [['drawing'], { pid: me }],
  'drawings_v3/guess_records': [['x', me]],
  'drawings_v3/group_guess': [['x', me]],
  spotlight: [['drawing'], { playerId: me }],
  events: undefined,
  'events/drawings': undefined,
  daily_content: undefined,
  inbox: [['news'], { playerId: me }],
  support_incidents: [['report'], { playerId: me }],
  groups: [['alone'], { memberIds: [me] }],
  'groups/members': [['x', me]],
  'groups/invites': [['x', me]],
  'groups/blocklist': [['x', me]],
  'groups/slots': undefined,
  'groups/slots/guess_data': undefined,
  'groups/group_chat': [['x', 'message'], { senderId: me }],
  'groups/chat_logs': [['x', me]],
  // Contributions to the group stay; another part of the test checks that.
  'groups/quest': undefined,
  'groups/weeklyRace': undefined,
  'groups/weeklyRace/rewards': [['x', 'race', me]],
  player_search: [[me]],
  group_search: undefined,
  canvas_deadlines: undefined,
  present_goals: undefined,
  'robots/plans': undefined,
  announced_invites: [['x'], { playerId: me }],
  announced_games: [['x'], { playerId: me }],
  push_tokens: [['token'], { playerId: me }],
  // The deletion request itself, which is deleted last.
  deletion_requests: undefined,
});

function everyKind(): Array<[path: string[], data: WriteMap]> {
  return Object.entries(ownedBy(playerId)).flatMap(([name, owned]) => {
    if (!owned) return [];
    const [ids, data = {}] = owned;
    return [[name.split('/').flatMap((part, at) => [part, ids[at]!]), data]];
  });
}

/** Returns a quest of the player's group with a reward that a former member hasn't collected yet. */
function wonByBob(): WriteMap {
  const expireAt = new Timestamp(Math.floor(Date.now() / 1000) + 30 * 86_400);
  const playerReward = { powerups: undefined, colors: undefined, xp: 1, coins: 1, expireAt };
  const next = { nextQuestId: undefined, nextQuestTier: undefined, canvasReward: undefined };
  const result = {
    goalAchieved: true,
    expired: false,
    ...next,
    playerReward,
    rewardedPlayers: { bob: false },
  };
  return questShape.write({ ...defaultQuest(), result });
}

const ask = (page: string, init?: RequestInit) => {
  const token = server.services.accounts.proofs.issue({ playerId });
  return fetch(`${server.url}/backend/data/${page}&t=${token}`, init);
};
const runJob = () => server.services.runJob(deletingAccounts);
const stored = (path: string[]) => server.services.store.get(path)?.data;

test('the copy contains all data of a player, and a week after the request everything is deleted', async () => {
  const { commits, files, events } = server.services;
  const documents = everyKind();
  commits.run((commit) => {
    for (const [path, data] of documents) commit.set(path, data);
    commit.set(['games_v1', 'x', 'chat', 'answer'], { m_from: 'bob' });
    const memberIds = ['bob', playerId, 'eve'];
    commit.set(['groups', 'ours'], { memberIds, moderatorIds: ['eve'], ownerIds: [playerId] });
    commit.set(['groups', 'ours', 'quest', 'q'], { playerContribution: { bob: 5, [playerId]: 3 } });
    commit.set(['groups', 'alone', 'quest', 'won'], wonByBob());
    commit.set(['groups', 'alone', 'quest', 'lost'], questShape.write(defaultQuest()));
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
  daysPassed = deletionDelayDays - 1;
  runJob();
  expect(stored(['users', playerId])).toBeDefined();
  daysPassed = deletionDelayDays + 1;
  while (runJob());

  expect(server.services.store.ownedBy(playerId)).toEqual([]);
  for (const [path] of documents) expect(stored(path), path.join('/')).toBeUndefined();
  expect(stored(['games_v1', 'x', 'chat', 'answer'])).toBeUndefined();
  expect(stored(['drawings_v3', 'shared'])).toEqual({ pid: '', sid: 'slot', gid: 'group' });
  const group = { memberIds: ['bob', 'eve'], moderatorIds: [], ownerIds: ['eve'] };
  expect(stored(['groups', 'ours'])).toEqual(group);
  expect(stored(['groups', 'ours', 'quest', 'q'])).toEqual({ playerContribution: { bob: 5 } });
  const rest = server.services.store.below(['groups', 'alone']).map(({ path }) => path.at(-1));
  expect(rest).toEqual(['won']);
  expect(files.copyOf(playerId)).toEqual([]);
  expect(files.addressOf(kept)).toBeTruthy();
  expect(events.copyOf(playerId, 1)).toEqual([]);
  // A phone that was open all the time notices that it is signed out.
  await expect.poll(() => phone.accounts.currentUser.uid).toBe('');
  const own = phone.documents.get(['users', playerId]);
  await expect(own).rejects.toMatchObject({ code: 'unauthenticated' });
});
