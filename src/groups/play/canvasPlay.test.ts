import { filter, firstValueFrom, map, of, Subject } from 'rxjs';
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { endingTurns } from '../../../server/functions/groups/canvases';
import { startTestServer, type TestServer } from '../../../server/testing/testServer';
import type { WriteBatch } from '../../backend/Documents';
import { valueAt } from '../../backend/shared/values';
import { heartbeatTimeout, newCanvas, turnOf } from '../../data/groups/canvasRules';
import { newGroupRecord } from '../../data/groups/createGroup';
import { LiveGroupPlay } from '../../data/groups/LiveGroupPlay';
import { newGroupMember } from '../../data/groups/recordStep';
import { openCollection } from '../../data/openCollection';
import { gainOf } from '../../data/progression/LiveProgression';
import { liveDocument } from '../../data/streams';
import { type GroupDrawing, readGroupDrawingMap } from '../../records/DrawingData';
import { documentPath } from '../../records/documentPath';
import { type Group, groupShape } from '../../records/groups/Group';
import { groupMemberShape } from '../../records/groups/GroupMember';
import { groupSlotShape } from '../../records/groups/GroupSlot';
import { emptyPlayerInventory } from '../../records/PlayerInventory';
import { emptyPlayerRecord } from '../../records/PlayerRecord';
import { newUuid } from '../../records/uuid';
import { newWord } from '../../records/Word';
import { AdService } from '../../registry/contracts/AdService';
import { AppAnalytics } from '../../registry/contracts/AppAnalytics';
import { AppEventBus } from '../../registry/contracts/AppEventBus';
import { GroupGoals } from '../../registry/contracts/GroupGoals';
import { GroupPlayService } from '../../registry/contracts/GroupPlayService';
import { GroupsService } from '../../registry/contracts/GroupsService';
import { InAppNotificationService } from '../../registry/contracts/InAppNotificationService';
import { InventoryService } from '../../registry/contracts/InventoryService';
import { LevelProgressionService } from '../../registry/contracts/LevelProgressionService';
import { OwnPlayer } from '../../registry/contracts/OwnPlayer';
import { StorageService } from '../../registry/contracts/StorageService';
import { WordChoiceService, WordService } from '../../registry/contracts/WordService';
import { openPlayerScope } from '../../registry/services';
import { noAds } from '../../services/ads/noAds';
import { pendingMoveKeys } from '../../turns/pendingMoveKeys';
import { GroupDraw } from './draw/GroupDraw';
import { GroupGuess, type GroupGuessEnd } from './guess/GroupGuess';

// There is neither a canvas nor a phone in this test environment.
vi.mock('../../drawing/renderDrawingPng', () => ({ renderDrawingPng: async () => undefined }));
vi.mock('../../device/Lifecycle', () => ({ watchLifecycle: () => () => {} }));

let server: TestServer;
let late = 0;
beforeAll(async () => {
  vi.stubGlobal('requestAnimationFrame', (run: (now: number) => void) =>
    setTimeout(() => run(performance.now()), 16),
  );
  vi.stubGlobal('cancelAnimationFrame', clearTimeout);
  server = await startTestServer({ clock: () => Date.now() + late });
});
afterAll(() => server.close());

async function signIn() {
  const { accounts, documents } = await server.connect();
  const playerId = (await accounts.signInAnonymously()).uid;
  const play = new LiveGroupPlay({
    documents,
    player: { playerId },
    inventory: { inventory: emptyPlayerInventory, logCoinTransaction: () => {}, spendCoinsIn: () => {} },
  });
  return { playerId, documents, play };
}
type Phone = Awaited<ReturnType<typeof signIn>>;

const slotId = 'slot';
const word = { ...newWord(), word: 'CAT' };
let group: Group;
/** The services in this test are Ada's. The others play on other phones. */
let [ada, bob, eve, dan] = [] as unknown as [Phone, Phone, Phone, Phone];
/** Costs and rewards of Ada's play, in order. */
let purse: unknown[];

beforeEach(async () => {
  [ada, bob, eve, dan] = [await signIn(), await signIn(), await signIn(), await signIn()];
  const memberIds = [ada, bob, eve, dan].map(({ playerId }) => playerId);
  group = { ...newGroupRecord(newUuid(), ada.playerId, { type: 'private', name: 'Owls' }), memberIds };
  server.services.commits.run((commit) => {
    commit.set(['groups', group.id], groupShape.write({ ...group, currentStreak: 3 }));
    for (const id of memberIds) {
      commit.set(['groups', group.id, 'members', id], groupMemberShape.write(newGroupMember(id, 'member')));
    }
    const canvas = groupSlotShape.write({ ...newCanvas(group.id), id: slotId });
    commit.set(['groups', group.id, 'slots', slotId], canvas);
    commit.set(['private_user', ada.playerId], { featureData: { playerProgress: { xp: 0 } } });
  });
  purse = [];
  const deaf = new Proxy({}, { get: () => () => undefined });
  const groups = openCollection(ada.documents, 'groups');
  const scope = openPlayerScope();
  const services = [
    [AdService, noAds],
    [AppAnalytics, deaf],
    [AppEventBus, new Subject()],
    [GroupGoals, { racesStream: () => of([]) }],
    [GroupPlayService, ada.play],
    [GroupsService, { groupStream: (id: string) => liveDocument(groups, id) }],
    [InAppNotificationService, deaf],
    [InventoryService, { consumeDrawingColors: (colors: number[]) => void purse.push(colors) }],
    [
      LevelProgressionService,
      {
        addActionXp: (action: string) => void purse.push(action),
        addActionXpIn: (batch: WriteBatch) => void batch.update(progressOf(ada), gainOf(5)),
      },
    ],
    [OwnPlayer, { playerId: ada.playerId, currentPlayer: emptyPlayerRecord }],
    [StorageService, deaf],
    [WordService, deaf],
    [WordChoiceService, deaf],
  ] as const;
  for (const [key, value] of services) scope.register(key as typeof AppAnalytics, value as AppAnalytics);
});

const canvas = () =>
  groupSlotShape.read(server.services.store.get(['groups', group.id, 'slots', slotId])!.data);
const xpField = ['featureData', 'playerProgress', 'xp'];
const progressOf = ({ playerId }: Phone) => documentPath('private_user', playerId);
const xpOf = (player: Phone) => valueAt(server.services.store.get(progressOf(player))?.data ?? {}, xpField);
const pointsOf = ({ playerId }: Phone) =>
  server.services.store.get(['groups', group.id, 'members', playerId])?.data.lifeTimePoints;

async function beginDrawing(): Promise<GroupDraw> {
  await ada.play.claimSlot(group.id, slotId);
  const draw = new GroupDraw(group, { groupId: group.id, slotId, turn: turnOf(canvas()) }, word);
  draw.round.controller.boardFor({ width: 390, height: 405 });
  draw.round.add({ type: 'PenColorEvent', color: 0xffff0000 });
  drawLine(draw);
  return draw;
}

function drawLine({ round }: GroupDraw): void {
  round.add({ type: 'PenDownEvent', position: { x: 10, y: 10 } });
  round.add({ type: 'PenMoveEvent', delta: { x: 4, y: 4 } });
  round.add({ type: 'PenUpEvent' });
}

const reaches = (holder: { readonly state: { readonly type: string } }, type: string) =>
  vi.waitFor(() => expect(holder.state.type).toBe(type));

function fallSilent(): void {
  late += heartbeatTimeout + 1000;
  server.services.runJob(endingTurns);
}

test('a drawing that could not be sent stays on the board, and is later stored and paid for once', async () => {
  const draw = await beginDrawing();
  vi.spyOn(ada.play, 'hangDrawing').mockResolvedValueOnce('failed');
  draw.round.add({ type: 'SendDrawingEvent' });
  await reaches(draw.round, 'saveFailed');
  expect([purse, canvas().state]).toEqual([[], 'draw']);
  // If the game were closed now, the saved move would be sent after a restart.
  expect(pendingMoveKeys(ada.playerId)).toHaveLength(1);
  draw.round.add({ type: 'KeepDrawingEvent' });
  expect(pendingMoveKeys(ada.playerId)).toEqual([]);
  drawLine(draw);
  for (let taps = 0; taps < 2; taps++) draw.round.add({ type: 'SendDrawingEvent' });
  await reaches(draw.round, 'finish');
  expect(purse).toEqual([[0xffff0000], 'drawEasy']);
  expect(canvas()).toMatchObject({ state: 'guess', turn: ada.playerId, drawCount: 1 });
  draw.close();
});

test('a drawing counts as sent when it appears on its canvas, even if the response was lost', async () => {
  const draw = await beginDrawing();
  const hang = ada.play.hangDrawing.bind(ada.play);
  vi.spyOn(ada.play, 'hangDrawing').mockImplementationOnce(async (drawing) => {
    await hang(drawing);
    return 'failed';
  });
  draw.round.add({ type: 'SendDrawingEvent' });
  await reaches(draw.round, 'finish');
  expect(purse).toEqual([[0xffff0000], 'drawEasy']);
  draw.close();
});

test('after an idle turn the player may claim the canvas again with the drawing, or save the drawing at no cost', async () => {
  const draw = await beginDrawing();
  fallSilent();
  await reaches(draw.turn, 'lost');
  draw.turn.add({ type: 'GroupClaimAgainEvent' });
  await reaches(draw.turn, 'held');
  expect(canvas()).toMatchObject({ state: 'draw', turn: ada.playerId });
  fallSilent();
  await reaches(draw.turn, 'lost');
  await bob.play.claimSlot(group.id, slotId);
  draw.round.add({ type: 'SendDrawingEvent' });
  await reaches(draw.round, 'late');
  expect([purse, canvas().turn]).toEqual([[], bob.playerId]);
  draw.close();
});

/** Puts Bob's drawing on the canvas and opens it for Ada to guess. */
async function beginGuess(): Promise<GroupGuess> {
  await bob.play.claimSlot(group.id, slotId);
  const size = { width: 10, height: 10 };
  const time = newCanvas(group.id).createdAt;
  const meta = { word, canvasSize: size, createdAt: time, endedAt: time, drawingTime: 1 };
  const id = newUuid();
  const place = { groupId: group.id, slotId, turn: turnOf(canvas()) };
  const drawing: GroupDrawing = { version: 1, commands: [], meta, id, playerId: bob.playerId, ...place };
  expect(await bob.play.hangDrawing(drawing)).toBe('up');
  const stored = readGroupDrawingMap(server.services.store.get(['drawings_v3', id])!.data);
  const guess = new GroupGuess(group, stored);
  guess.begin();
  await vi.waitFor(() => expect(guess.news.own.groupId).toBe(group.id));
  return guess;
}

const solve = ({ round }: GroupGuess) =>
  word.word.split('').forEach((_, slot) => void round.giveLetter(slot));
const ending = ({ round }: GroupGuess): Promise<GroupGuessEnd> =>
  firstValueFrom(
    round.changes.pipe(
      filter(({ type }) => type === 'win' || type === 'miss'),
      map((state) => state as GroupGuessEnd),
    ),
  );
const expectOutcome = ({ news }: GroupGuess, expected: string) =>
  vi.waitFor(() => expect(news.state.outcome).toBe(expected));

test('the first right guess wins points, the next turn and a longer streak', async () => {
  const guess = await beginGuess();
  solve(guess);
  const won = await ending(guess);
  expect(won).toMatchObject({ type: 'win', isFirst: true, points: 5, streak: { before: 3, after: 4 } });
  expect(won.type === 'win' && won.turn?.key.turn).toBe(turnOf(canvas()));
  expect([xpOf(ada), pointsOf(ada), canvas().turn]).toEqual([5, 5, ada.playerId]);
  guess.close();
});

test('right guesses on two canvases at the same moment both lengthen the streak that is celebrated', async () => {
  const guess = await beginGuess();
  const get = ada.documents.get.bind(ada.documents);
  vi.spyOn(ada.documents, 'get').mockImplementationOnce(async (path) => {
    const before = await get(path);
    server.services.commits.run((commit) => commit.update(['groups', group.id], { currentStreak: 4 }));
    return before;
  });
  solve(guess);
  expect(await ending(guess)).toMatchObject({ streak: { before: 4, after: 5 } });
  guess.close();
});

test('a right guess on one phone counts on the other too, and is rewarded once', async () => {
  const guess = await beginGuess();
  await ada.play.submitGroupGuess(guess.drawing, { isSolved: true });
  const won = { type: 'win', isFirst: true, points: 5, streak: { before: 3, after: 4 } };
  expect(await ending(guess)).toMatchObject(won);
  expect([xpOf(ada), pointsOf(ada)]).toEqual([0, 5]);
  guess.close();
});

test('solving a word on two phones at once brings its experience once', async () => {
  const guess = await beginGuess();
  const other = new GroupGuess(group, guess.drawing);
  for (const each of [guess, other]) solve(each);
  for (const each of [guess, other]) expect(await ending(each)).toMatchObject({ type: 'win', points: 5 });
  expect([xpOf(ada), pointsOf(ada)]).toEqual([5, 5]);
  for (const each of [guess, other]) each.close();
});

test('a player who was not the first may continue for experience alone', async () => {
  const guess = await beginGuess();
  await eve.play.submitGroupGuess(guess.drawing, { isSolved: true });
  await expectOutcome(guess, 'won');
  guess.news.add({ type: 'ToldEvent' });
  solve(guess);
  const won = await ending(guess);
  expect(won).toMatchObject({ type: 'win', isFirst: false, points: 0, streak: { before: 3, after: 4 } });
  expect(won).not.toHaveProperty('news');
  expect([xpOf(ada), pointsOf(ada), canvas().turn]).toEqual([5, 0, eve.playerId]);
  guess.close();
});

test('giving up costs points once over all phones, and the last possible one breaks the streak', async () => {
  const guess = await beginGuess();
  expect(guess.news.priceOfGivingUp).toMatchObject({ points: 3, attemptsUsedUp: false });
  await ada.play.submitGroupGuess(guess.drawing, { isSolved: false, giveUpsBefore: 0 });
  expect(await ending(guess)).toMatchObject({ type: 'miss', why: 'gaveUp', points: 3 });
  expect(pointsOf(ada)).toBe(-3);
  guess.close();

  const again = new GroupGuess(group, guess.drawing);
  const seen = { slot: { turnDrawingKey: guess.drawing.id }, latestStreak: 3 };
  await vi.waitFor(() => expect(again.news).toMatchObject(seen));
  await eve.play.submitGroupGuess(guess.drawing, { isSolved: false, giveUpsBefore: 0 });
  await expectOutcome(again, 'lost');
  again.end('usedUp');
  expect(await ending(again)).toMatchObject({ type: 'miss', why: 'usedUp', points: 0, lostStreak: 3 });
  expect([pointsOf(ada), canvas().state]).toEqual([-3, 'empty']);
  again.close();
});

test('a drawing whose group is deleted during the guess does not count as lost', async () => {
  const guess = await beginGuess();
  server.services.commits.run((commit) => commit.delete(['groups', group.id]));
  await vi.waitFor(() => expect(guess.news.slot.id).toBe(''));
  // A loss is told after a second.
  await new Promise((resolve) => setTimeout(resolve, 1200));
  expect(guess.news.state.outcome).toBe('open');
  guess.close();
});
