import { EMPTY, firstValueFrom } from 'rxjs';
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest';
import { earnPoints } from '../../../server/functions/groups/earnPoints';
import { endingGoals } from '../../../server/functions/groups/goals';
import { robotList } from '../../../server/robots/robotList';
import { expectLog } from '../../../server/testing/expectLog';
import { startTestServer, type TestServer } from '../../../server/testing/testServer';
import { Timestamp } from '../../backend/Timestamp';
import { groupShape } from '../../records/groups/Group';
import { groupSlotShape } from '../../records/groups/GroupSlot';
import { questShape, weeklyRaceShape } from '../../records/groups/Quest';
import { playerInventoryToJson, readPlayerInventory } from '../../records/PlayerInventory';
import { noPowerups } from '../../records/PowerupCounts';
import { purseOf } from '../../records/RewardContents';
import { presenceNow, presenceShape } from '../../records/UserPresenceData';
import { newUuid } from '../../records/uuid';
import type { LevelProgressionService } from '../../registry/contracts/LevelProgressionService';
import { PlayerInbox } from '../inbox/PlayerInbox';
import { LiveInventory } from '../inventory/LiveInventory';
import { newGroupRecord } from './createGroup';
import { LiveGroupGoals } from './LiveGroupGoals';

const day = 24 * 3_600_000;
/** A Wednesday. */
const start = Date.UTC(2031, 0, 1);

let server: TestServer;
let now = start;
beforeAll(async () => {
  server = await startTestServer({ clock: () => now });
});
afterAll(() => server.close());

let groupId: string;
let friends: string[];
beforeEach(() => {
  now = Math.max(now, start) + 1000;
  groupId = newUuid();
  friends = [1, 2, 3, 4].map(() => newUuid());
});

function gather(...memberIds: string[]): void {
  const group = newGroupRecord(groupId, memberIds[0]!, { type: 'private', name: 'Owls' });
  server.services.commits.run((commit) =>
    commit.set(['groups', groupId], groupShape.write({ ...group, memberIds })),
  );
}
const earn = (...points: Array<[playerId: string, points: number]>) =>
  server.services.commits.run((commit) => {
    for (const [id, sum] of points) earnPoints(commit, groupId, id, sum);
  });

const stored = (collection: string) =>
  server.services.store
    .query({
      collection: ['groups', groupId, collection],
      orderBy: [{ field: ['startTime'], descending: true }],
    })
    .map(({ data }) => data);
const quests = () => stored('quest').map(questShape.read);
const races = () => stored('weeklyRace').map(weeklyRaceShape.read);
const chat = () =>
  server.services.store
    .query({ collection: ['groups', groupId, 'group_chat'], orderBy: [{ field: ['time'] }] })
    .map(({ data }) => Number(data.type))
    .filter((type) => type > 20 && type < 40);

async function phone(account?: Awaited<ReturnType<TestServer['connect']>>) {
  const backend = account ?? (await server.connect());
  const { accounts, documents } = backend;
  const playerId = account ? accounts.currentUser!.uid : (await accounts.signInAnonymously()).uid;
  const purse = { coins: 0, colors: [], powerups: noPowerups };
  if (!account) {
    server.services.commits.run((commit) =>
      commit.set(['inventory', playerId], playerInventoryToJson(purse)),
    );
  }
  const inventory = new LiveInventory({
    player: { playerId, currentPlayers: EMPTY },
    documents,
    analytics: { logEvent: () => {} },
    defaultInventory: async () => purse,
    onRefused: () => {},
  });
  await firstValueFrom(inventory.states);
  const inbox = new PlayerInbox(documents, playerId);
  let xp = 0;
  const progression: Pick<LevelProgressionService, 'grantRewards'> = {
    grantRewards: async (rewards, source, alongside) => {
      const isStored = await inventory.grantReward(purseOf(rewards), source, alongside);
      if (isStored) xp += rewards[0]!.xp;
      return isStored;
    },
  };
  const goals = new LiveGroupGoals({
    playerId,
    documents,
    inbox,
    progression,
    now: () => Timestamp.fromMillis(now),
  });
  const close = () => {
    for (const part of [goals, inbox, inventory]) part.close();
  };
  return { playerId, goals, close, inbox, xp: () => xp };
}
const coinsOf = (playerId: string) =>
  readPlayerInventory(server.services.store.get(['inventory', playerId])!.data).coins;
const messagesOf = (playerId: string) =>
  server.services.store
    .query({ collection: ['inbox'], where: [{ field: ['playerId'], is: '==', value: playerId }] })
    .map(({ data }) => data.type);

test('five members work towards a quest; it is won with all points of a drawing, and the next one begins', async () => {
  expectLog('error', 'A change of the inventory was refused');
  const me = await phone();
  gather(me.playerId, ...friends.slice(0, 3));
  expect(quests()).toEqual([]);
  gather(me.playerId, ...friends);
  expect(quests()).toMatchObject([
    { questTier: 'bronze', questSubTier: 1, goal: 150, minimumContribution: 10 },
  ]);

  earn([me.playerId, 8], [friends[0]!, 135], [friends[1]!, 5]);
  earn([friends[0]!, 4], [me.playerId, 2]);
  const [next, won] = quests();
  expect(next).toMatchObject({ questSubTier: 2, goal: 170, questScore: 0, isActive: true });
  expect(won).toMatchObject({ isActive: false, questScore: 154 });
  expect(won!.result).toMatchObject({ goalAchieved: true, expired: false, nextQuestId: next!.questId });
  expect(won!.result!.rewardedPlayers).toEqual({ [me.playerId]: false, [friends[0]!]: false });
  expect(messagesOf(me.playerId).sort()).toEqual(['questCompleted', 'questReward']);
  expect(messagesOf(friends[1]!)).toEqual([]);
  expect(chat()).toEqual([31, 21, 23, 21]);

  const waiting = await firstValueFrom(me.goals.claimableRewards);
  expect(waiting).toMatchObject([{ message: { questId: won!.questId }, goal: { questScore: 154 } }]);
  const outcomes = await Promise.all([1, 2].map(() => me.goals.collectReward(groupId, won!)));
  expect(outcomes).toContain('over');
  expect(outcomes).toContainEqual(expect.objectContaining({ coins: 15, xp: 20 }));
  expect(coinsOf(me.playerId)).toBe(15);
  expect(me.xp()).toBe(20);
  expect(messagesOf(me.playerId)).toEqual(['questCompleted']);
  expect(await me.goals.collectReward(groupId, quests()[1]!)).toBe('over');
  me.close();
});

test('every quest that is won has a reward of its own, and the higher ones a canvas for the group', async () => {
  const me = await phone();
  gather(me.playerId, ...friends);
  for (let won = 0; won < 6; won++) earn([me.playerId, quests()[0]!.goal]);
  expect(await me.goals.collectReward(groupId, quests()[1]!)).toMatchObject({ coins: 50 });
  expect(messagesOf(me.playerId).filter((type) => type === 'questReward')).toHaveLength(5);
  const canvases = server.services.store.query({ collection: ['groups', groupId, 'slots'] });
  const won = canvases
    .map(({ data }) => groupSlotShape.read(data))
    .filter(({ type }) => type === 'canvasReward');
  expect(won).toMatchObject([{ state: 'empty', maxDrawings: 20 }]);
  me.close();
});

test("robots, who are always online, don't raise a quest's goal", () => {
  const robots = robotList.map(({ id }) => id);
  const presence = presenceShape.write(presenceNow('online', Timestamp.fromMillis(now)));
  server.services.commits.run((commit) => {
    for (const id of robots) commit.set(['presence', id], presence);
  });
  gather(newUuid(), ...robots);
  expect(quests()).toMatchObject([{ goal: 150 }]);
});

test("a quest that isn't reached in time gives no reward and makes the next one easier", () => {
  gather(newUuid(), ...friends);
  earn([friends[0]!, 150]);
  earn([friends[0]!, 5]);
  now += 3 * day + 1000;
  server.services.runJob(endingGoals);
  const [next, lost, won] = quests();
  expect(next).toMatchObject({ questSubTier: 1, isActive: true });
  expect(lost!.result).toMatchObject({ goalAchieved: false, expired: true, rewardedPlayers: {} });
  expect(won!.result!.goalAchieved).toBe(true);
  expect(chat().slice(-2)).toEqual([22, 21]);
});

test("a quest in which only robots have won points makes way for an easier one, and the group's chat stays silent", () => {
  gather(newUuid(), ...friends);
  earn([friends[0]!, 150]);
  const news = () => chat().filter((type) => type < 30);
  const told = news();
  for (const points of [20, 0, 30]) {
    if (points) earn([robotList[0]!.id, points]);
    now = quests()[0]!.endTime.toMillis();
    server.services.runJob(endingGoals);
  }
  expect(quests()).toMatchObject([{ questSubTier: 1, goal: 30, isActive: true }, { questScore: 150 }]);
  expect(news()).toEqual(told);
});

test('the race runs from Monday to Monday with three members, and rewards each by rank', async () => {
  const me = await phone();
  const [ada, bob, eve] = friends as [string, string, string];
  gather(me.playerId, ada);
  earn([ada, 50]);
  expect(races()).toMatchObject([{ isLocked: true, playerContribution: { [ada]: 50 } }]);
  const end = races()[0]!.endTime.toDate();
  expect([end.getUTCDay(), end.getUTCHours(), end.getTime() - now < 7 * day]).toEqual([1, 0, true]);
  now = end.getTime();
  server.services.runJob(endingGoals);
  expect(races()).toMatchObject([{ isLocked: true, playerContribution: {}, isActive: true }]);

  gather(me.playerId, ada, bob, eve);
  earn([ada, 50]);
  earn([bob, 50], [me.playerId, 45], [eve, 39]);
  expect(messagesOf(ada)).toContain('weeklyRacePosition');
  // One of the winners leaves, which doesn't change the others' prizes.
  gather(me.playerId, ada, eve);
  now += 7 * day;
  server.services.runJob(endingGoals);
  const [next, over] = races();
  expect(next).toMatchObject({ isLocked: false, isActive: true, playerContribution: {} });
  expect(over!.result).toEqual({
    newRaceId: next!.raceId,
    rewardedPlayers: { [ada]: false, [me.playerId]: false },
  });
  expect(chat()).toEqual([31, 33, 31]);
  expect(await me.goals.collectReward(groupId, over!)).toMatchObject({ coins: 45, powerups: { hint: 1 } });
  expect(messagesOf(me.playerId)).toEqual([]);
  expect(coinsOf(me.playerId)).toBe(45);
  me.close();
});

test('rewards outlive their group until they expire', async () => {
  const me = await phone();
  gather(me.playerId, ...friends);
  const quest = ['groups', groupId, 'quest', quests()[0]!.questId];
  // The highest quests run for two weeks.
  const startTime = Timestamp.fromMillis(now - 14 * day);
  server.services.commits.run((commit) => commit.update(quest, [[['startTime'], startTime]]));
  earn([me.playerId, 150], [friends[0]!, 150]);
  const won = quests()[1]!;
  server.services.commits.run((commit) => commit.delete(['groups', groupId]));
  const left = () => server.services.store.below(['groups', groupId]).map(({ path }) => path.slice(2));
  expect(left()).toEqual([['quest', won.questId]]);
  expect(await firstValueFrom(me.goals.claimableRewards)).toHaveLength(1);
  expect(await me.goals.collectReward(groupId, won)).toMatchObject({ coins: 15 });
  now += 5 * day;
  server.services.runJob(endingGoals);
  expect(left()).toHaveLength(1);
  now += day + 1000;
  server.services.runJob(endingGoals);
  expect(left()).toEqual([]);
  me.close();
});

test("players can't collect others' rewards, expired ones, or ones that a goal doesn't have", async () => {
  const backend = await server.connect();
  const { uid } = await backend.accounts.signInAnonymously();
  gather(uid, ...friends);
  earn([uid, 150], [friends[0]!, 150]);
  const mark = (id: string, value: boolean | number = true) =>
    backend.documents.update(wonQuest(), [[['result', 'rewardedPlayers', id], value]]);
  const wonQuest = () => ['groups', groupId, 'quest', quests()[1]!.questId];
  await expect(mark(friends[0]!)).rejects.toThrow();
  await expect(mark(uid, 1)).rejects.toThrow();
  await expect(backend.documents.update(wonQuest(), [[['questScore'], 9]])).rejects.toThrow();
  await mark(uid);
  await expect(mark(uid)).rejects.toThrow();
  earn([uid, 170]);
  now += 6 * day + 1000;
  await expect(mark(uid)).rejects.toThrow();
});
