import { firstValueFrom } from 'rxjs';
import { afterAll, afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { endingTurns } from '../../../server/functions/groups/canvases';
import { postGroupEvent } from '../../../server/functions/groups/news';
import { changeAfterReads } from '../../../server/testing/changeAfterReads';
import { expectLog } from '../../../server/testing/expectLog';
import { startTestServer, type TestServer } from '../../../server/testing/testServer';
import { BackendError } from '../../backend/BackendError';
import { arrayUnion } from '../../backend/Documents';
import { Timestamp } from '../../backend/Timestamp';
import { type GroupDrawing, newGroupDrawing } from '../../records/DrawingData';
import { groupShape } from '../../records/groups/Group';
import { groupMemberShape } from '../../records/groups/GroupMember';
import { groupSlotShape } from '../../records/groups/GroupSlot';
import { playerInventoryToJson } from '../../records/PlayerInventory';
import { noPowerups } from '../../records/PowerupCounts';
import { newUuid } from '../../records/uuid';
import { newWord } from '../../records/Word';
import { countMoves, drawingLifetime, heartbeatTimeout, newCanvas, turnOf } from './canvasRules';
import { newGroupRecord } from './createGroup';
import { LiveGroupGallery } from './LiveGroupGallery';
import { LiveGroupPlay } from './LiveGroupPlay';
import { newGroupMember } from './recordStep';

let server: TestServer;
let late = 0;
const closers: Array<{ close(): void }> = [];
beforeAll(async () => {
  server = await startTestServer({ clock: () => Date.now() + late });
});
afterEach(() => {
  for (const closer of closers.splice(0)) closer.close();
});
afterAll(() => server.close());

async function signIn() {
  const { accounts, documents } = await server.connect();
  const playerId = (await accounts.signInAnonymously()).uid;
  const inventory = { coins: 60, colors: [], powerups: noPowerups };
  server.services.commits.run((commit) =>
    commit.set(['inventory', playerId], playerInventoryToJson(inventory)),
  );
  const play = new LiveGroupPlay({
    documents,
    player: { playerId },
    inventory: {
      inventory,
      logCoinTransaction: () => {},
      spendCoinsIn: (batch, amount) =>
        void batch.update(['inventory', playerId], [[['currency', 'coins'], inventory.coins - amount]]),
    },
  });
  closers.push(play);
  return { playerId, documents, play, gallery: new LiveGroupGallery(documents, play) };
}
type Phone = Awaited<ReturnType<typeof signIn>>;

let groupId: string;
const slotId = 'slot';
let [ada, bob, eve] = [] as unknown as [Phone, Phone, Phone];
beforeEach(async () => {
  [ada, bob, eve] = [await signIn(), await signIn(), await signIn()];
  groupId = newUuid();
  const memberIds = [ada.playerId, bob.playerId, eve.playerId];
  server.services.commits.run((commit) => {
    const group = newGroupRecord(groupId, ada.playerId, { type: 'private', name: 'Owls' });
    commit.set(['groups', groupId], groupShape.write({ ...group, memberIds }));
    for (const id of memberIds) {
      commit.set(['groups', groupId, 'members', id], groupMemberShape.write(newGroupMember(id, 'member')));
    }
    const canvas = groupSlotShape.write({ ...newCanvas(groupId), id: slotId });
    commit.set(['groups', groupId, 'slots', slotId], canvas);
  });
});

const stored = (...path: string[]) => server.services.store.get(['groups', groupId, ...path])?.data;
const canvas = (id = slotId) => groupSlotShape.read(stored('slots', id));
const member = ({ playerId }: Phone) => stored('members', playerId);
/** Types of the chat messages about drawings and streaks. */
const chat = () =>
  server.services.store
    .query({ collection: ['groups', groupId, 'group_chat'], orderBy: [{ field: ['time'] }] })
    .map(({ data }) => Number(data.type))
    .filter((type) => (type >= 10 && type < 20) || type === 51);
const inboxOf = ({ playerId }: Phone) =>
  server.services.store
    .query({ collection: ['inbox'], where: [{ field: ['playerId'], is: '==', value: playerId }] })
    .map(({ data }) => data);

function drawn({ playerId }: Phone, turn = turnOf(canvas())): GroupDrawing {
  const word = { ...newWord(), word: 'ROCKET', difficulty: 'medium' as const };
  const drawing = newGroupDrawing(groupId, slotId, turn, playerId, word);
  const size = { width: 10, height: 10 };
  return {
    ...drawing,
    meta: { ...drawing.meta, canvasSize: size, endedAt: Timestamp.now(), drawingTime: 1 },
  };
}

async function hang(artist: Phone): Promise<GroupDrawing> {
  expect(await artist.play.claimSlot(groupId, slotId)).toBe('claimed');
  const drawing = drawn(artist);
  expect(await artist.play.hangDrawing(drawing)).toBe('up');
  return drawing;
}

const solved = { isSolved: true } as const;
const givingUp = (giveUpsBefore = 0) => ({ isSolved: false, giveUpsBefore }) as const;

test('a canvas is claimed once, drawn on and guessed, and then belongs to the member who solved it first', async () => {
  server.services.commits.run((commit) => {
    for (const { playerId } of [ada, bob]) commit.set(['users', playerId], { name: playerId });
  });
  const claims = await Promise.all([ada, bob].map(({ play }) => play.claimSlot(groupId, slotId)));
  expect(claims.sort()).toEqual(['claimed', 'taken']);
  const [artist, guesser] = canvas().turn === ada.playerId ? [ada, bob] : [bob, ada];
  const drawing = drawn(artist);
  // The connection is lost right after the drawing was stored.
  expectLog('error', 'A step failed');
  vi.spyOn(artist.documents, 'get').mockRejectedValueOnce(new BackendError('unavailable', 'No answer'));
  expect(await artist.play.hangDrawing(drawing)).toBe('up');
  expect(await artist.play.hangDrawing(drawing)).toBe('up');
  expect(canvas()).toMatchObject({ state: 'guess', turnDrawingKey: drawing.id, drawCount: 1 });

  server.services.commits.run((commit) => {
    commit.update(['groups', groupId], [[['maxStreak'], 7]]);
    commit.update(['groups', groupId, 'members', eve.playerId], [[['contributionStreak'], 4]]);
  });
  expect(await eve.play.submitGroupGuess(drawing, givingUp())).toMatchObject({
    points: 5,
    attemptsUsedUp: false,
  });
  expect(await eve.play.submitGroupGuess(drawing, givingUp())).toMatchObject({ points: 0 });
  const first = { firstGuess: true, points: 15, giveUps: 1, attemptsUsedUp: false, streak: 1 };
  expect(await guesser.play.submitGroupGuess(drawing, solved)).toEqual(first);
  expect(await guesser.play.submitGroupGuess(drawing, solved)).toEqual(first);
  expect(await guesser.play.submitGroupGuess(drawing, givingUp())).toEqual(first);
  expect(await eve.play.submitGroupGuess(drawing, solved)).toMatchObject({ firstGuess: false, points: 0 });

  expect(canvas()).toMatchObject({ state: 'draw', turn: guesser.playerId, currentStreak: 1 });
  expect(countMoves([canvas()])).toEqual({ drawings: 1, guessSuccess: 1 });
  expect(stored()).toMatchObject({ currentStreak: 1, maxStreak: 7 });
  expect(member(guesser)).toMatchObject({ lifeTimePoints: 15, contributionStreak: 1, guessCount: 1 });
  expect(member(artist)).toMatchObject({ lifeTimePoints: 5, drawingCount: 1 });
  expect(member(eve)).toMatchObject({ lifeTimePoints: -5, contributionStreak: 0 });
  const [race] = server.services.store.query({ collection: ['groups', groupId, 'weeklyRace'] });
  expect(race?.data.playerContribution).toEqual({ [guesser.playerId]: 15, [artist.playerId]: 5 });
  expect(inboxOf(artist)).toMatchObject([{ type: 'lbPoints', points: 5, guesserId: guesser.playerId }]);
  expect(chat()).toEqual([10, 12, 11, 11]);
  const statsOf = ({ playerId }: { readonly playerId: string }) =>
    server.services.store.get(['users', playerId])?.data.stats;
  expect(statsOf(guesser)).toMatchObject({ guessing: 1, guessSuccess: 1 });
  expect(statsOf(artist)).toMatchObject({ drawings: 1, drawingsGuessed: 1 });
});

test('a backend that refuses to say whether a drawing was in time is asked once, and the drawing can be sent again', async () => {
  await ada.play.claimSlot(groupId, slotId);
  const drawing = drawn(ada);
  expectLog('error', 'A drawing could not be stored');
  const get = vi.spyOn(ada.documents, 'get').mockRejectedValue(new BackendError('outdated', 'New rules'));
  expect(await ada.play.hangDrawing(drawing)).toBe('outdated');
  expect(get).toHaveBeenCalledTimes(1);
  get.mockRestore();
  expect(await ada.play.hangDrawing(drawing)).toBe('up');
});

test('the last give-up ends the streak, and all members are told once', async () => {
  const won = await hang(ada);
  await bob.play.submitGroupGuess(won, solved);
  const drawing = drawn(bob);
  await bob.play.hangDrawing(drawing);
  await ada.play.submitGroupGuess(drawing, givingUp());
  const both = await Promise.all([
    eve.play.submitGroupGuess(drawing, givingUp()),
    eve.play.submitGroupGuess(drawing, givingUp()),
  ]);
  expect(both.filter((answer) => typeof answer === 'object' && answer.attemptsUsedUp)).toHaveLength(1);
  expect(canvas()).toMatchObject({ state: 'empty', turn: '', currentStreak: 0 });
  expect(stored()).toMatchObject({ currentStreak: 0, maxStreak: 1 });
  expect(member(bob)).toMatchObject({ contributionStreak: 0 });
  expect(chat().slice(-4)).toEqual([12, 12, 14, 51]);
  for (const phone of [ada, bob, eve]) {
    const news = inboxOf(phone).filter(({ type }) => type === 'streakBreak');
    expect(news).toMatchObject([{ reason: 'groupDrawingFailed', currentStreak: 1 }]);
  }
  expect(await ada.play.submitGroupGuess(drawing, solved)).toMatchObject({ firstGuess: false, points: 0 });
});

test('a drawing can be guessed and a canvas bought while somebody changes the group all the time', async () => {
  const drawing = await hang(ada);
  changeAfterReads(bob.documents, () =>
    server.services.commits.run((commit) =>
      commit.update(['groups', groupId], [[['updatedAt'], commit.now]]),
    ),
  );
  expect(await bob.play.submitGroupGuess(drawing, solved)).toMatchObject({ firstGuess: true });
  expect(await bob.play.addBoughtSlot(groupId)).toMatchObject({ boughtBy: bob.playerId });
  expect(server.services.store.get(['inventory', bob.playerId])?.data).toMatchObject({
    currency: { coins: 10 },
  });
});

test('a give-up counts although two players join at the same moment, so that it is not the last one any more', async () => {
  const drawing = await hang(ada);
  await eve.play.submitGroupGuess(drawing, givingUp());
  let isJoining = true;
  changeAfterReads(bob.documents, () => {
    if (isJoining) {
      server.services.commits.run((commit) =>
        commit.update(['groups', groupId], [[['memberIds'], arrayUnion('dan', 'fay')]]),
      );
    }
    isJoining = false;
  });
  expect(await bob.play.submitGroupGuess(drawing, givingUp())).toMatchObject({ attemptsUsedUp: false });
});

test("members who lose one streak after the other fill nobody's inbox", async () => {
  server.services.commits.run((commit) => {
    for (let at = 0; at < 18; at++) postGroupEvent(commit, groupId, 'groupStreakBroken', { streak: 1 });
  });
  for (let count = 0; count < 3; count++) {
    await bob.play.submitGroupGuess(await hang(ada), solved);
    const drawing = drawn(bob);
    await bob.play.hangDrawing(drawing);
    for (const phone of [ada, eve]) await phone.play.submitGroupGuess(drawing, givingUp());
    expect(stored()).toMatchObject({ currentStreak: 0 });
  }
  expect(inboxOf(eve).filter(({ type }) => type === 'streakBreak')).toHaveLength(2);
});

test('a turn without heartbeats ends, heartbeats extend it, and a late drawing stays with its artist', async () => {
  const runJob = (after: number) => {
    late += after;
    server.services.runJob(endingTurns);
  };
  await ada.play.claimSlot(groupId, slotId);
  const drawing = drawn(ada);
  runJob(heartbeatTimeout - 5000);
  ada.play.sendHeartbeat({ groupId, slotId, turn: drawing.turn }, 2);
  await ada.documents.get(['groups', groupId]);
  runJob(10_000);
  expect(canvas()).toMatchObject({ state: 'draw', turn: ada.playerId });
  // Another member's heartbeat doesn't extend her turn.
  bob.play.sendHeartbeat({ groupId, slotId, turn: drawing.turn }, 2);
  await bob.documents.get(['groups', groupId]);
  runJob(heartbeatTimeout - 5000);
  expect(canvas().state).toBe('empty');
  expect(await ada.play.claimSlot(groupId, slotId)).toBe('claimed');
  expect(await ada.play.hangDrawing(drawing)).toBe('late');
  expect(await ada.play.releaseSlotClaim({ groupId, slotId, turn: drawing.turn })).toBe(false);
  expect(canvas()).toMatchObject({ state: 'draw', turn: ada.playerId });

  await ada.play.hangDrawing(drawn(ada));
  runJob(drawingLifetime - 1000);
  expect(canvas().state).toBe('guess');
  runJob(2000);
  expect(canvas().state).toBe('empty');
  expect(chat()).toEqual([10, 13]);
});

test("a removed member's drawing stays, but their turn ends and they can't make moves any more", async () => {
  expectLog('error', 'A move on a canvas could not be made');
  const keepOnly = (...phones: Phone[]) =>
    server.services.commits.run((commit) =>
      commit.update(['groups', groupId], [[['memberIds'], phones.map(({ playerId }) => playerId)]]),
    );
  const drawing = await hang(ada);
  keepOnly(bob, eve);
  await bob.play.submitGroupGuess(drawing, solved);
  expect(canvas().turn).toBe(bob.playerId);
  keepOnly(eve);
  expect(canvas().state).toBe('empty');
  expect(await bob.play.claimSlot(groupId, slotId)).toBe('removed');
  expect(await bob.play.submitGroupGuess(drawing, givingUp())).toBe('removed');
});

test('a guess at the moment when the group is deleted is not offered again', async () => {
  const drawing = await hang(ada);
  const get = bob.documents.get.bind(bob.documents);
  vi.spyOn(bob.documents, 'get').mockImplementationOnce(async (path) => {
    const before = await get(path);
    server.services.commits.run((commit) => commit.delete(['groups', groupId]));
    return before;
  });
  expect(await bob.play.submitGroupGuess(drawing, solved)).toBe('removed');
});

test('a member who takes ever more canvases keeps two: the last one, and the one they have drawn on', async () => {
  const others = (await ada.play.loadGroupSlots(groupId)).map(({ id }) => id).filter((id) => id !== slotId);
  const held = async () => {
    const slots = await ada.play.loadGroupSlots(groupId);
    return slots.filter(({ turn }) => turn === ada.playerId).map(({ id }) => id);
  };
  await ada.play.claimSlot(groupId, slotId);
  for (const id of others) {
    expect(await ada.play.claimSlot(groupId, id)).toBe('claimed');
    late += 1000;
    ada.play.sendHeartbeat({ groupId, slotId, turn: turnOf(canvas()) }, 2);
    expect((await held()).toSorted()).toEqual([slotId, id].toSorted());
  }
});

test('a phone releases only the turns that it has won', async () => {
  await bob.play.submitGroupGuess(await hang(ada), solved);
  await ada.play.giveUpOtherClaimedSlots(groupId, 'other');
  expect(canvas().turn).toBe(bob.playerId);
  await bob.play.giveUpOtherClaimedSlots(groupId, 'other');
  expect(canvas().state).toBe('empty');
});

test('a group has three bought canvases at most, each paid for, and used up after its last drawing', async () => {
  const dan = await signIn();
  const phones = [ada, bob, eve, dan];
  server.services.commits.run((commit) =>
    commit.update(['groups', groupId], [[['memberIds'], phones.map(({ playerId }) => playerId)]]),
  );
  const bought = await Promise.all(phones.map(({ play }) => play.addBoughtSlot(groupId)));
  for (const [at, { playerId }] of phones.entries()) {
    const coins = bought[at] === 'limit' ? 60 : 10;
    expect(server.services.store.get(['inventory', playerId])?.data).toMatchObject({ currency: { coins } });
  }
  expect(bought.filter((answer) => typeof answer === 'object')).toHaveLength(3);

  server.services.commits.run((commit) =>
    commit.update(['groups', groupId, 'slots', slotId], [[['maxDrawings'], 1]]),
  );
  await bob.play.submitGroupGuess(await hang(ada), solved);
  expect(canvas()).toMatchObject({ state: 'empty', expired: true });
  expect(await ada.play.claimSlot(groupId, slotId)).toBe('taken');
  // Phones no longer load it at each start. Pages that are still open on it follow it all the same.
  const inUse = (slots: ReadonlyArray<{ id: string }>) => slots.some(({ id }) => id === slotId);
  expect(inUse(await firstValueFrom(ada.play.slotsStream(groupId)))).toBe(false);
  expect(await firstValueFrom(ada.play.slotStream(groupId, slotId))).toMatchObject({ expired: true });
  // The group keeps its numbers, and the last guess stays its last activity.
  const { drawCount, guessCount, updatedAt } = canvas();
  expect(stored()?.stats).toMatchObject({ drawings: drawCount, guessSuccess: guessCount });
  const activity = (await ada.play.loadGroupSlots(groupId)).map((slot) => slot.updatedAt.toMillis());
  expect(Math.max(...activity)).toBe(updatedAt.toMillis());
});

test("the backend refuses moves that the rules don't allow", async () => {
  expectLog('error', 'A move on a canvas could not be made');
  const drawing = await hang(ada);
  const { play: _, ...hostile } = bob;
  const slot = ['groups', groupId, 'slots', slotId];
  const own = ['drawings_v3', drawing.id, 'group_guess', bob.playerId];
  const writes = [
    hostile.documents.update(slot, [[['state'], 'empty']]),
    hostile.documents.update(slot, [[['turn'], bob.playerId]]),
    hostile.documents.update([...slot, 'guess_data', drawing.id], [[['firstGuess'], bob.playerId]]),
    hostile.documents.set(own, { groupId, slotId, guessed: true, rewardPoints: 999 }),
    hostile.documents.delete(slot),
    ada.documents.update(['drawings_v3', drawing.id], [[['meta', 'w', 'point_reward'], 40]]),
    ada.documents.delete(['drawings_v3', drawing.id]),
  ];
  const refused = { code: 'permission-denied' };
  await Promise.all(writes.map((write) => expect(write).rejects.toMatchObject(refused)));
  expect(await ada.play.submitGroupGuess(drawing, solved)).toBe('failed');
  server.services.commits.run((commit) => commit.set(own, { groupId, slotId, giveupCount: 200 }));
  expect(await bob.play.submitGroupGuess(drawing, givingUp(200))).toBe('failed');
});

test('the gallery skips pages without visible drawings', async () => {
  expectLog('error', 'A drawing could not be moved');
  const drawings = [await hang(ada)];
  for (let at = 1; at < 13; at++) {
    server.services.commits.run((commit) =>
      commit.update(['groups', groupId, 'slots', slotId], [[['state'], 'draw']]),
    );
    drawings.push(drawn(ada));
    await ada.play.hangDrawing(drawings[at]!);
  }
  const [oldest, ...others] = drawings.slice(0, -1);
  for (const { id } of others) expect(await ada.gallery.setDrawingArchived(id, true)).toBe(true);
  const page = await eve.gallery.groupDrawingsPage(groupId);
  expect(page).toMatchObject({ drawings: [{ id: oldest!.id }], next: undefined });
  expect(await ada.gallery.setDrawingArchived(oldest!.id, true)).toBe(true);
  expect(await eve.gallery.setDrawingArchived(oldest!.id, false)).toBe(false);
  expect(await firstValueFrom(eve.gallery.archivedGroupDrawingsStream(groupId))).toHaveLength(12);
});
