import { EMPTY, filter, firstValueFrom, map, of } from 'rxjs';
import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest';
import { forJson } from '../../../server/functions/callData';
import { changeAfterReads } from '../../../server/testing/changeAfterReads';
import { expectLog } from '../../../server/testing/expectLog';
import { startTestServer, type TestServer } from '../../../server/testing/testServer';
import { BackendError } from '../../backend/BackendError';
import { Timestamp } from '../../backend/Timestamp';
import { type Group, groupShape, isGroupArchivedFor, isGroupChatOpenFor } from '../../records/groups/Group';
import { playerInventoryToJson } from '../../records/PlayerInventory';
import { emptyPlayerRecord } from '../../records/PlayerRecord';
import { noPowerups } from '../../records/PowerupCounts';
import { newUserData, userDataToJson } from '../../records/UserData';
import { newUuid } from '../../records/uuid';
import type { NewGroup } from '../../registry/contracts/GroupEditor';
import { LiveInventory } from '../inventory/LiveInventory';
import { FileStorage } from '../storage/FileStorage';
import { SupportRepository } from '../support/SupportRepository';
import { newGroupRecord } from './createGroup';
import { GroupsRepository } from './GroupsRepository';
import { LiveGroupEditor } from './LiveGroupEditor';
import { LiveGroupFinder } from './LiveGroupFinder';
import { LiveGroups } from './LiveGroups';
import { LiveMembership } from './LiveMembership';

let server: TestServer;
const closers: Array<{ close(): void }> = [];
beforeAll(async () => {
  server = await startTestServer();
});
afterEach(() => {
  for (const closer of closers.splice(0)) closer.close();
});
afterAll(() => server.close());

async function signIn({ level = 20, coins = 0, isPhotoRefused = false } = {}) {
  const backend = await server.connect();
  const { documents, files } = backend;
  const playerId = (await backend.accounts.signInAnonymously()).uid;
  const purse = { coins, colors: [], powerups: noPowerups };
  server.services.commits.run((commit) => {
    commit.set(['users', playerId], userDataToJson({ ...newUserData('Ada', playerId, playerId, ''), level }));
    commit.set(['inventory', playerId], playerInventoryToJson(purse));
  });
  const analytics = { logEvent: () => {} };
  const defaultInventory = async () => purse;
  const inventory = new LiveInventory({
    player: { playerId, currentPlayers: EMPTY },
    documents,
    analytics,
    defaultInventory,
    onRefused: () => {},
  });
  await firstValueFrom(inventory.states);
  const storage = new FileStorage(files);
  const { user, presence } = emptyPlayerRecord;
  const player = { playerId, currentPlayer: { user: { ...user, level }, presence }, privateUser: {} };
  const repository = new GroupsRepository(documents, playerId);
  const players = { fetchPlayer: async () => emptyPlayerRecord };
  const groups = new LiveGroups({ repository, player, players, storage });
  const log = () => {};
  const editor = new LiveGroupEditor({
    repository,
    player,
    groups,
    inventory,
    storage: isPhotoRefused ? Object.assign(storage, { uploadPng: async () => false }) : storage,
    support: new SupportRepository(documents, playerId),
    log,
  });
  const membership = new LiveMembership({ repository, player, groups, log });
  closers.push(groups, inventory);
  return { playerId, documents, groups, editor, membership, inventory };
}
type Phone = Awaited<ReturnType<typeof signIn>>;

async function found(
  { editor }: Phone,
  type: 'private' | 'public' = 'private',
  details: Partial<NewGroup> = {},
) {
  const made = await editor.createGroupWithPayment({ type, name: 'Night Owls 🦉', ...details });
  if (typeof made === 'string') throw new Error(made);
  return made.group.id;
}

const stored = (groupId: string, ...below: string[]) =>
  server.services.store.get(['groups', groupId, ...below])?.data as unknown as Group | undefined;

/** Adds members until the group has this many. */
function fill(groupId: string, size: number): void {
  const group = stored(groupId)!;
  const others = Array.from({ length: size - group.memberIds.length }, (_, at) => `guest${at}`);
  server.services.commits.run((commit) =>
    commit.update(['groups', groupId], [[['memberIds'], [...group.memberIds, ...others]]]),
  );
}

test.each([
  ['archives it', isGroupArchivedFor, ({ editor }: Phone, id: string) => editor.setGroupArchived(id, true)],
  [
    'mutes its chat',
    (group: Group, playerId: string) => !isGroupChatOpenFor(group, playerId),
    ({ editor }: Phone, id: string) => editor.setGroupChatAllowed(id, false),
  ],
])('a group shows at once, also before it is stored, that the player %s', async (_, isSet, set) => {
  const ada = await signIn();
  const groupId = await found(ada);
  const isShown = (group: Group | undefined) => group !== undefined && isSet(group, ada.playerId);
  const showing = firstValueFrom(ada.groups.groupStream(groupId).pipe(filter(isShown)));
  await firstValueFrom(ada.groups.groupStream(groupId));
  const storing = set(ada, groupId);
  await showing;
  expect(isShown(stored(groupId))).toBe(false);
  expect(await storing).toBe(true);
  expect(isShown(stored(groupId))).toBe(true);
});

test('a group is created and paid in one write, and its members see it at once', async () => {
  expectLog('error', 'The group could not be created');
  const ada = await signIn({ coins: 260 });
  const groupId = await found(ada, 'public', { minLevelToJoin: 4 });
  const own = ada.groups.playerGroups.pipe(filter((groups) => groups.length > 0));
  expect(await firstValueFrom(own)).toMatchObject([
    { id: groupId, minLevelToJoin: 4, ownerIds: [ada.playerId] },
  ]);
  expect(stored(groupId, 'members', ada.playerId)).toMatchObject({ role: 'owner', status: 'joined' });
  expect(ada.inventory.inventory.coins).toBe(10);
  expect(await ada.editor.createGroupWithPayment({ type: 'public', name: 'Dear' })).toBe('insufficientCoins');
  await found(ada);
  await found(ada);
  expect(ada.inventory.inventory.coins).toBe(10);
  // The phone doesn't know yet that the player has no free groups left; the backend does.
  expect(await ada.editor.createGroupWithPayment({ type: 'private', name: 'Third' })).toBe('failed');
});

test('a group whose creation is repeated after a lost answer is there once, paid once, and as described last', async () => {
  const ada = await signIn({ coins: 260 });
  const id = newUuid();
  await found(ada, 'public', { id });
  await firstValueFrom(ada.groups.playerGroups.pipe(filter((groups) => groups.length > 0)));
  expect(await found(ada, 'public', { id, description: 'For night owls', minLevelToJoin: 7 })).toBe(id);
  expect(stored(id)).toMatchObject({ description: 'For night owls', minLevelToJoin: 7 });
  expect(ada.inventory.inventory.coins).toBe(10);
});

test('a photo that cannot be stored leaves the group without one', async () => {
  const ada = await signIn({ isPhotoRefused: true });
  const photo = new Uint8Array([1]);
  const made = await ada.editor.createGroupWithPayment({ type: 'private', name: 'Owls', photo });
  expect(made).toMatchObject({ group: { photo: '' }, isPhotoMissing: true });
  const groupId = await found(ada);
  expect(await ada.editor.updateGroupDetails(groupId, { name: 'Bats', photo })).toBe('photoFailed');
  expect(stored(groupId)?.name).toBe('Night Owls 🦉');
});

test('when two players take the last place at once, one joins and the other is told that the group is full', async () => {
  const [ada, bob, eve] = [await signIn(), await signIn(), await signIn()];
  const groupId = await found(ada);
  fill(groupId, 24);
  const outcomes = await Promise.all([bob.membership.joinGroup(groupId), eve.membership.joinGroup(groupId)]);
  expect(outcomes.sort()).toEqual(['full', 'joined']);
  expect(stored(groupId)?.memberIds).toHaveLength(25);
});

test('a player who joins two groups at once with only one below the limit gets into one', async () => {
  const bob = await signIn({ level: 10 });
  const groupIds = ['a', 'b', 'c', 'd', 'e', 'f'];
  server.services.commits.run((commit) => {
    for (const [place, id] of groupIds.entries()) {
      const group = newGroupRecord(id, `owner of ${id}`, { type: 'public', name: 'Owls' });
      const memberIds = place < 4 ? [group.creator, bob.playerId] : [group.creator];
      commit.set(['groups', id], groupShape.write({ ...group, memberIds }));
    }
  });
  const outcomes = await Promise.all(['e', 'f'].map((id) => bob.membership.joinGroup(id)));
  expect(outcomes.sort()).toEqual(['joined', 'limit']);
});

test("removed players need an invitation to come back, those who declined or left don't", async () => {
  const [ada, bob, eve] = [await signIn(), await signIn(), await signIn()];
  const groupId = await found(ada);
  expect(await eve.membership.joinGroup(groupId)).toBe('joined');
  const invitation = bob.groups.invitations.pipe(map((list) => list.map(({ invite }) => invite.invitedBy)));
  const invite = () => ada.membership.sendGroupInvite(groupId, bob.playerId);
  expect(await invite()).toBe('done');
  expect(await firstValueFrom(invitation.pipe(filter((by) => by.length > 0)))).toEqual([ada.playerId]);
  expect(await bob.membership.declineGroupInvite(groupId)).toBe(true);
  expect(await bob.membership.joinGroup(groupId)).toBe('joined');
  expect(stored(groupId)).toMatchObject({ bannedIds: [], invitedIds: [] });
  expect(await bob.membership.leaveOrDeleteGroup(groupId)).toBe(true);
  expect(await bob.membership.joinGroup(groupId)).toBe('joined');
  expect(await ada.membership.kickFromGroup(groupId, bob.playerId)).toBe(true);
  expect(await bob.membership.joinGroup(groupId)).toBe('kicked');
  expect(await eve.membership.sendGroupInvite(groupId, bob.playerId)).toBe('denied');
  expect(await invite()).toBe('done');
  expect(await bob.membership.joinGroup(groupId)).toBe('joined');
  expect(stored(groupId, 'blocklist', bob.playerId)).toBeUndefined();
});

test('an invitation shows even if the connection was lost before its details had arrived', async () => {
  const [ada, bob] = [await signIn(), await signIn()];
  expect(await ada.membership.sendGroupInvite(await found(ada), bob.playerId)).toBe('done');
  vi.spyOn(bob.documents, 'get').mockRejectedValueOnce(new BackendError('unavailable', 'Offline'));
  expectLog('error', 'A step failed');
  expect(await firstValueFrom(bob.groups.invitations.pipe(filter((list) => list.length > 0)))).toHaveLength(
    1,
  );
});

test('the group always has an owner, even if owner and moderator leave at the same time', async () => {
  const [ada, bob, eve, joe] = [await signIn(), await signIn(), await signIn(), await signIn()];
  const groupId = await found(ada);
  for (const { membership } of [bob, eve, joe]) expect(await membership.joinGroup(groupId)).toBe('joined');
  expect(await bob.membership.kickFromGroup(groupId, eve.playerId)).toBe(false);
  expect(await ada.membership.promoteToModerator(groupId, eve.playerId)).toBe(true);
  expect(await joe.membership.leaveOrDeleteGroup(groupId)).toBe(true);
  expect(stored(groupId)).toMatchObject({ ownerIds: [ada.playerId], moderatorIds: [eve.playerId] });
  const [left] = await Promise.all([
    ada.membership.leaveOrDeleteGroup(groupId),
    eve.membership.leaveOrDeleteGroup(groupId),
  ]);
  expect(left).toBe(true);
  // Ada's other phone may still ask for this, and must not bring her back.
  expect(await ada.membership.transferGroupOwnership(groupId, bob.playerId)).toBe(false);
  expect(stored(groupId)).toMatchObject({
    memberIds: [bob.playerId],
    ownerIds: [bob.playerId],
    moderatorIds: [],
  });
  expect(stored(groupId, 'members', bob.playerId)).toMatchObject({ role: 'owner' });
  expect(await bob.membership.leaveOrDeleteGroup(groupId)).toBe(true);
  expect(stored(groupId)).toBeUndefined();
  expect(await ada.membership.joinGroup(groupId)).toBe('gone');
});

test('members can mute, archive and report a group; only its owner can delete it', async () => {
  expectLog('error', 'The group could not be changed');
  const [ada, bob] = [await signIn(), await signIn()];
  const groupId = await found(ada);
  await bob.membership.joinGroup(groupId);
  const group = (await bob.groups.getGroupCached(groupId))!;
  const done = [bob.editor.setGroupChatAllowed(groupId, false), bob.editor.setGroupArchived(groupId, true)];
  expect(await Promise.all([...done, bob.editor.reportGroup(group)])).toEqual([true, true, true]);
  expect(stored(groupId)?.settings).toEqual({
    chatMuteSettings: { [bob.playerId]: false },
    groupArchiveSettings: { [bob.playerId]: true },
  });
  expect(server.services.store.query({ collection: ['support_incidents'] })).toHaveLength(1);
  expect([await bob.editor.deleteGroup(groupId), await ada.editor.deleteGroup(groupId)]).toEqual([
    false,
    true,
  ]);
  expect(stored(groupId)).toBeUndefined();
});

test.each([
  ['locked', 1, 1],
  ['level', 5, 6],
  ['joined', 6, 6],
] as const)(
  '%s: a player of level %i before a group from level %i',
  async (outcome, level, minLevelToJoin) => {
    const [ada, bob] = [await signIn({ coins: 250 }), await signIn({ level })];
    const groupId = await found(ada, 'public', { minLevelToJoin });
    expect(await bob.membership.joinGroup(groupId)).toBe(outcome);
  },
);

test('a member who changes the group all the time can be removed', async () => {
  const [ada, bob] = [await signIn(), await signIn()];
  const groupId = await found(ada);
  await bob.membership.joinGroup(groupId);
  changeAfterReads(ada.documents, () =>
    server.services.commits.run((commit) =>
      commit.update(['groups', groupId], [[['updatedAt'], commit.now]]),
    ),
  );
  expect(await ada.membership.kickFromGroup(groupId, bob.playerId)).toBe(true);
});

test('a group that was full when the phone lost its connection can be joined once it has space', async () => {
  const [ada, bob] = [await signIn(), await signIn()];
  const groupId = await found(ada);
  fill(groupId, 25);
  const last = await bob.documents.get(['groups', groupId]);
  server.services.commits.run((commit) =>
    commit.update(['groups', groupId], [[['memberIds'], [ada.playerId]]]),
  );
  vi.spyOn(bob.documents, 'get').mockResolvedValueOnce(last);
  expect(await bob.membership.joinGroup(groupId)).toBe('joined');
});

test('a player whose phone missed their removal is out: joining is refused, and leaving succeeds', async () => {
  const [ada, bob] = [await signIn(), await signIn()];
  const groupId = await found(ada);
  await bob.membership.joinGroup(groupId);
  const last = await bob.documents.get(['groups', groupId]);
  await ada.membership.kickFromGroup(groupId, bob.playerId);
  const get = vi.spyOn(bob.documents, 'get');
  get.mockResolvedValueOnce(last);
  expect(await bob.membership.joinGroup(groupId)).toBe('kicked');
  get.mockResolvedValueOnce(last);
  expect(await bob.membership.leaveOrDeleteGroup(groupId)).toBe(true);
});

test('who withdraws an invitation at the moment when it ends is not refused', async () => {
  const [ada, bob] = [await signIn(), await signIn()];
  const groupId = await found(ada);
  await bob.membership.joinGroup(groupId);
  await bob.membership.sendGroupInvite(groupId, 'eve');
  const invite = ['groups', groupId, 'invites', 'eve'];
  changeAfterReads(bob.documents, () => server.services.commits.run((commit) => commit.delete(invite)));
  expect(await bob.membership.withdrawGroupInvite(groupId, 'eve')).toBe('done');
});

test('an invitation without an answer is withdrawn after a week', async () => {
  const [ada, bob, eve] = [await signIn(), await signIn(), await signIn()];
  const groupId = await found(ada);
  for (const { playerId } of [bob, eve]) await ada.membership.sendGroupInvite(groupId, playerId);
  const longAgo = Timestamp.fromMillis(Date.now() - 8 * 24 * 3_600_000);
  server.services.commits.run((commit) =>
    commit.update(['groups', groupId, 'invites', bob.playerId], [[['invitedAt'], longAgo]]),
  );
  expect(await eve.membership.expiredInvitees(groupId)).toEqual([bob.playerId]);
  await ada.membership.clearOldGroupInvites(groupId);
  expect(stored(groupId)?.invitedIds).toEqual([eve.playerId]);
  expect(stored(groupId, 'invites', bob.playerId)).toBeUndefined();

  // Members withdraw their own.
  await eve.membership.joinGroup(groupId);
  await eve.membership.sendGroupInvite(groupId, bob.playerId);
  await ada.membership.sendGroupInvite(groupId, 'joe');
  server.services.commits.run((commit) => {
    for (const id of [bob.playerId, 'joe']) {
      commit.update(['groups', groupId, 'invites', id], [[['invitedAt'], longAgo]]);
    }
  });
  await eve.membership.clearOldGroupInvites(groupId);
  expect(stored(groupId)?.invitedIds).toEqual(['joe']);

  const many = Array.from({ length: 200 }, (_, at) => `guest${at}`);
  server.services.commits.run((commit) => {
    commit.update(['groups', groupId], [[['invitedIds'], many]]);
    for (const playerId of many) {
      const invite = { playerId, invitedBy: playerId, role: 'member', invitedAt: longAgo };
      commit.set(['groups', groupId, 'invites', playerId], invite);
    }
  });
  for (let time = 0; time < 2; time++) await ada.membership.clearOldGroupInvites(groupId);
  expect(stored(groupId)?.invitedIds).toEqual([]);
});

test('recommended groups stay on the list if the backend fails to recommend others', async () => {
  const group = groupShape.write(newGroupRecord('g', 'ada', { type: 'public', name: 'Owls' }));
  const answers = [JSON.stringify({ success: true, data: [forJson(group)] })];
  const call = async () => answers.pop() ?? Promise.reject(new BackendError('internal', 'No'));
  const finder = new LiveGroupFinder({
    functions: { call },
    groups: { playerGroups: of([]), cachedPlayerGroups: async () => [] },
    friends: { facebookFriendIds: of([]) },
  });
  expectLog('error', 'recommendedGroups failed');
  for (let visit = 0; visit < 2; visit++) await finder.refreshRecommendedGroups();
  expect(await firstValueFrom(finder.recommendedGroups)).toMatchObject([{ id: 'g' }]);
  finder.close();
});
