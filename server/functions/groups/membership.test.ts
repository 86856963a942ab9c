import { afterAll, beforeAll, expect, test } from 'vitest';
import type { Backend } from '../../../src/backend/Backend';
import type { StoredMap } from '../../../src/backend/Documents';
import { Timestamp } from '../../../src/backend/Timestamp';
import { drawnBy } from '../../../src/data/groups/canvasRules';
import { newGroupRecord } from '../../../src/data/groups/createGroup';
import { type Membership, membershipIn, withMemberships } from '../../../src/data/groups/membershipRules';
import { recordStep } from '../../../src/data/groups/recordStep';
import { turnChanges } from '../../../src/data/groups/turnChanges';
import { groupChatMessageTypes } from '../../../src/records/enumerations';
import { gameDataToJson, newGameData } from '../../../src/records/GameData';
import { type Group, groupShape } from '../../../src/records/groups/Group';
import { newUserData, userDataToJson } from '../../../src/records/UserData';
import { day } from '../../../src/state/durations';
import { paintingCanvases, robotCanvasPlay } from '../../robots/robotCanvasPlay';
import { robotHousehold, settlingIn } from '../../robots/robotHousehold';
import { robotList } from '../../robots/robotList';
import { startTestServer, type TestServer } from '../../testing/testServer';
import { topics } from '..';

let server: TestServer;
let phone: Backend;
beforeAll(async () => {
  server = await startTestServer({
    topics: [...topics, robotHousehold, robotCanvasPlay({ pace: 0 })],
  });
  phone = await server.connect();
  await phone.accounts.signInAnonymously();
});
afterAll(() => server.close());

const at = (...path: string[]) => server.services.store.get(['groups', ...path])?.data;
const all = (...collection: string[]): StoredMap[] =>
  server.services.store.query({ collection }).map(({ data }) => data);
const storedGroup = (id: string): Group => groupShape.read(at(id));

function found(id: string, type: 'public' | 'private', name: string): void {
  server.services.commits.run((documents) => {
    documents.set(['users', 'ada'], userDataToJson({ ...newUserData('Ada', 'ada', 'ada', ''), level: 20 }));
    documents.set(['groups', id], groupShape.write(newGroupRecord(id, 'ada', { type, name })));
    recordStep(documents, { groupId: id, actorId: 'ada', playerId: 'ada', from: 'outsider', to: 'owner' });
  });
}

/** Changes a membership like a phone does, but without checking rights. */
function turn(groupId: string, actorId: string, playerId: string, to: Membership): void {
  server.services.commits.run((documents) => {
    const group = storedGroup(groupId);
    const { memberIds, ownerIds, moderatorIds, invitedIds, bannedIds } = withMemberships(
      group,
      new Map([[playerId, to]]),
    );
    const lists = { memberIds, ownerIds, moderatorIds, invitedIds, bannedIds };
    documents.update(
      ['groups', groupId],
      Object.entries(lists).map(([list, ids]) => [[list], [...ids]]),
    );
    recordStep(documents, { groupId, actorId, playerId, from: membershipIn(group, playerId), to });
  });
}

const chatOf = (groupId: string) =>
  all('groups', groupId, 'group_chat').map(({ type }) =>
    Object.keys(groupChatMessageTypes).find(
      (name) => groupChatMessageTypes[name as keyof typeof groupChatMessageTypes] === type,
    ),
  );

test('a group starts with three canvases, posts its events, and is deleted completely', () => {
  found('g', 'private', 'Owls');
  expect(all('groups', 'g', 'slots')).toMatchObject(Array(3).fill({ state: 'empty', type: 'defaultSlot' }));
  turn('g', 'ada', 'bob', 'invited');
  turn('g', 'bob', 'bob', 'member');
  turn('g', 'eve', 'eve', 'member');
  turn('g', 'ada', 'bob', 'moderator');
  turn('g', 'ada', 'eve', 'removed');
  turn('g', 'bob', 'bob', 'outsider');
  const lines = [
    'Created',
    'PlayerAdded',
    'PlayerJoined',
    'PlayerPromotedToModerator',
    'PlayerKicked',
    'PlayerLeft',
  ];
  expect(chatOf('g').sort()).toEqual([...lines.map((line) => `group${line}`), 'weeklyRaceStarted'].sort());
  expect(all('inbox').map(({ type, playerId }) => [type, playerId])).toEqual(
    expect.arrayContaining([
      ['groupInvite', 'bob'],
      ['playerKicked', 'eve'],
    ]),
  );
  turn('g', 'pat', 'pat', 'member');
  server.services.commits.run((documents) => documents.delete(['groups', 'g']));
  expect(server.services.store.below(['groups', 'g'])).toEqual([]);
  expect(all('inbox')).toContainEqual(expect.objectContaining({ type: 'groupDeleted', playerId: 'pat' }));
});

test("an inviter who has left isn't mentioned", () => {
  found('h', 'private', 'Bats');
  turn('h', 'bob', 'bob', 'member');
  turn('h', 'bob', 'eve', 'invited');
  turn('h', 'bob', 'bob', 'outsider');
  turn('h', 'eve', 'eve', 'member');
  expect(chatOf('h')).not.toContain('groupPlayerAdded');
});

test('an invitation that is withdrawn and sent again is announced once a week, also to players who read the news at once', () => {
  found('j', 'private', 'Moths');
  let announced = 0;
  const move = (...steps: Membership[]) => {
    for (const to of steps) {
      turn('j', to === 'member' ? 'eve' : 'ada', 'eve', to);
      const news = all('inbox').filter(({ groupId }) => groupId === 'j');
      announced += news.length;
      server.services.commits.run((documents) => {
        for (const { id } of news) documents.delete(['inbox', String(id)]);
      });
    }
    return announced;
  };
  expect(move('invited', 'outsider', 'invited')).toBe(1);
  const longAgo = Timestamp.fromMillis(Date.now() - 8 * day);
  server.services.commits.run((documents) =>
    documents.update(['announced_invites', 'j.eve'], [[['at'], longAgo]]),
  );
  expect(move('outsider', 'invited')).toBe(2);
  expect(move('member', 'outsider', 'invited')).toBe(3);
});

test('nobody is told about ever more groups that were only founded to invite them', () => {
  for (let at = 0; at < 25; at++) {
    found(`bait${at}`, 'private', 'Bait');
    turn(`bait${at}`, 'ada', 'pat', 'invited');
    server.services.commits.run((documents) => documents.delete(['groups', `bait${at}`]));
  }
  const news = all('inbox').filter(({ type, playerId }) => type === 'groupInvite' && playerId === 'pat');
  expect(news).toHaveLength(20);
});

test("players aren't bothered with invitations by those they have blocked", () => {
  found('m', 'private', 'Again');
  const game = newGameData('ada', 'uma', 'friends');
  server.services.commits.run((documents) =>
    documents.set(['games_v1', game.id], gameDataToJson({ ...game, status: 'blocked' })),
  );
  expect(() => turn('m', 'ada', 'uma', 'invited')).toThrow('blocked');
  expect(storedGroup('m').invitedIds).toEqual([]);
});

test("one member can't invite so many that nobody else can", () => {
  found('k', 'private', 'Crowd');
  const invite = (from: string, ids: number) =>
    Array.from({ length: ids }, (_, id) => turn('k', from, `${from}${id}`, 'invited'));
  for (const id of ['bob', 'eve']) turn('k', id, id, 'member');
  expect(() => invite('eve', 501)).toThrow('too many');
  invite('bob', 10);
  expect(storedGroup('k').invitedIds).toHaveLength(510);
});

test('players can be removed from a group however many others have declined its invitations', () => {
  found('l', 'private', 'Shy');
  const many = Array.from({ length: 1000 }, (_, id) => `shy${id}`);
  server.services.commits.run((documents) => documents.update(['groups', 'l'], [[['bannedIds'], many]]));
  turn('l', 'bob', 'bob', 'member');
  turn('l', 'bob', 'eve', 'invited');
  turn('l', 'eve', 'eve', 'removed');
  turn('l', 'ada', 'bob', 'removed');
  expect(storedGroup('l').bannedIds.slice(1000)).toEqual(['bob']);
});

test('only public groups are found, by any word of their name, and those recommended that the player may join', async () => {
  found('open', 'public', 'Blue Whale Club');
  found('closed', 'private', 'Blue Whale Secret');
  found('grown', 'public', 'Old Turtles');
  const { uid } = phone.accounts.currentUser;
  for (const id of ['declined', 'lost']) {
    found(id, 'public', id);
    turn(id, 'ada', uid, 'invited');
  }
  turn('declined', uid, uid, 'removed');
  turn('lost', uid, uid, 'member');
  turn('lost', 'ada', uid, 'removed');
  // Typed as a letter and an accent.
  found('accent', 'public', 'Cafe\u0301 Owls');
  server.services.commits.run((documents) =>
    documents.update(['groups', 'grown'], [[['minLevelToJoin'], 40]]),
  );
  // The backend's own times are finer than milliseconds.
  const later = new Timestamp(Timestamp.now().seconds + 3 * 3600, 1000);
  server.services.commits.run((documents) => documents.update(['groups', 'open'], [[['updatedAt'], later]]));
  // Many others also have the first of two words.
  server.services.commits.run((documents) => {
    for (let at = 0; at < 600; at++)
      documents.set(['group_search', `a${at}`], { terms: ['bl'], activeAt: 0 });
  });
  const ask = async (name: string, data: StoredMap) => {
    const { success, data: groups } = JSON.parse(String(await phone.functions.call(name, data)));
    expect(success).toBe(true);
    return groups.map(({ id }: { id: string }) => id);
  };
  for (const name of ['blue', 'WHA', 'club bl', 'bl whale'])
    expect(await ask('onSearchGroups', { name, limit: 10 })).toEqual(['open']);
  for (const name of ['café', 'cafe\u0301'])
    expect(await ask('onSearchGroups', { name, limit: 10 })).toEqual(['accent']);
  for (const name of ['secret', 'hale', '%', ''])
    expect(await ask('onSearchGroups', { name, limit: 10 })).toEqual([]);
  const offered = await ask('recommendedGroups', { excludedGroups: [], count: 25, fbFriends: [] });
  expect(offered).toEqual(expect.arrayContaining(['open', 'declined']));
  for (const id of ['closed', 'grown', 'lost']) expect(offered).not.toContain(id);
});

test('the group where a player was last active is recommended first, whatever robots do in others', async () => {
  const play = (groupId: string, playerId: string) =>
    server.services.commits.run((documents) => {
      const [slot] = documents.query({ collection: ['groups', groupId, 'slots'] });
      documents.update(slot!.path, turnChanges(drawnBy(playerId)));
    });
  const names = ['lively', 'sleepy', 'robotic'];
  for (const id of names) found(id, 'public', id);
  server.services.commits.run((documents) => {
    for (const [age, id] of names.entries())
      documents.update(['group_search', id], [[['activeAt'], 3 - age]]);
  });
  play('robotic', robotList[0]!.id);
  play('sleepy', 'ada');
  const request = { excludedGroups: [], count: 50, fbFriends: [] };
  const answer = JSON.parse(String(await phone.functions.call('recommendedGroups', request)));
  const ids = (answer.data as Group[]).map(({ id }) => id).filter((id) => names.includes(id));
  expect(ids).toEqual(['sleepy', 'lively', 'robotic']);
});

test('robots accept invitations and help with quests, but neither raise the goal nor take part in races', () => {
  server.services.runJob(settlingIn);
  expect(storedGroup('house-night-owls').memberIds).toHaveLength(3);
  found('i', 'private', 'Newcomers');
  const robots = robotList.map(({ id }) => id);
  for (const robot of robots) turn('i', 'ada', robot, 'invited');
  for (let move = 0; move < 12; move++) server.services.runJob(paintingCanvases);
  expect(robots.map((robot) => membershipIn(storedGroup('i'), robot))).toEqual(robots.map(() => 'member'));
  const [quest, race] = ['quest', 'weeklyRace'].map(
    (kind) => server.services.store.query({ collection: ['groups', 'i', kind] })[0]!.data,
  );
  expect(quest).toMatchObject({ goal: 150, questScore: expect.toSatisfy((score) => score > 0) });
  expect(race?.playerContribution).toEqual({});
});

test("when a robots' group is full, another one opens for newcomers", () => {
  server.services.runJob(settlingIn);
  const fill = (id: string) =>
    server.services.commits.run((documents) => {
      const guests = Array.from({ length: 50 }, (_, at) => `guest${at}`);
      documents.update(['groups', id], { memberIds: [...storedGroup(id).memberIds, ...guests] });
    });
  fill('house-crayon-crew');
  fill('house-crayon-crew-2');
  expect(storedGroup('house-crayon-crew-3')).toMatchObject({ name: 'Crayon Crew 3', type: 'public' });
  expect(storedGroup('house-crayon-crew-3').memberIds).toHaveLength(2);
  expect(at('house-night-owls-2')).toBeUndefined();
});
