import { readFile } from 'node:fs/promises';
import { EMPTY, filter, firstValueFrom } from 'rxjs';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import type { Backend, PushMessage } from '../../src/backend/Backend';
import { pngOf } from '../../src/backend/contract/pngOf';
import type { WriteBatch } from '../../src/backend/Documents';
import { Timestamp } from '../../src/backend/Timestamp';
import { GamesRepository } from '../../src/data/games/GamesRepository';
import { LiveGames } from '../../src/data/games/LiveGames';
import { GroupsRepository } from '../../src/data/groups/GroupsRepository';
import { LiveGroupEditor } from '../../src/data/groups/LiveGroupEditor';
import { LiveGroupPlay } from '../../src/data/groups/LiveGroupPlay';
import { LiveGroups } from '../../src/data/groups/LiveGroups';
import { LiveMembership } from '../../src/data/groups/LiveMembership';
import { LiveInventory } from '../../src/data/inventory/LiveInventory';
import { Shop } from '../../src/data/inventory/Shop';
import { defaultPlayerInventory, ShopCatalog } from '../../src/data/inventory/ShopCatalog';
import { openTestPlayers } from '../../src/data/players/openTestPlayers';
import { FileStorage } from '../../src/data/storage/FileStorage';
import { SupportRepository } from '../../src/data/support/SupportRepository';
import { gameDrawingToMap, newGameDrawing, newGroupDrawing } from '../../src/records/DrawingData';
import { newGuessRecord } from '../../src/records/GuessRecord';
import { newWord } from '../../src/records/Word';
import { startHostedGame } from '../testing/hosted/startHostedGame';

type Game = Awaited<ReturnType<typeof startHostedGame>>;

let game: Game;
const notify = vi.fn(async (_playerId: string, _message: PushMessage) => {});
const storeFile = vi.fn(async () => {});
const closers: Array<{ close(): void }> = [];
beforeAll(async () => {
  game = await startHostedGame({ project: { notify, storeFile } });
});
afterAll(async () => {
  for (const closer of closers) closer.close();
  await game.close();
});

const analytics = { logEvent: () => {} };
const catalog = new ShopCatalog(async (file) =>
  JSON.parse(await readFile(new URL(`../../assets/data/${file}.json`, import.meta.url), 'utf8')),
);

/** Connects a phone with the game's own services and creates a player on it. */
async function join(name: string) {
  const backend = game.connect() as Backend;
  const { documents } = backend;
  const playerId = backend.accounts.currentUser.uid;
  const defaultInventory = () => defaultPlayerInventory(catalog);
  const players = openTestPlayers(playerId, backend, {
    defaultInventory,
    generateUserName: async () => name,
  });
  const inventory = new LiveInventory({
    player: players.own,
    documents,
    analytics,
    onRefused: () => {},
    defaultInventory,
  });
  await players.own.loadCurrentPlayer();
  await players.creation.createPlayerFromDisplayName('', '');
  await firstValueFrom(inventory.states.pipe(filter(({ coins }) => coins === 100)));
  const games = new LiveGames({
    playerId,
    repository: new GamesRepository(documents, playerId),
    watchPlayer: (id) => players.others.playerStream(id),
    onDrawingReceived: () => {},
  });
  const storage = new FileStorage(backend.files);
  const repository = new GroupsRepository(documents, playerId);
  const groups = new LiveGroups({ repository, player: players.own, players: players.others, storage });
  const common = { repository, player: players.own, groups, log: () => {} };
  const support = new SupportRepository(documents, playerId);
  const editor = new LiveGroupEditor({ ...common, inventory, storage, support });
  const membership = new LiveMembership(common);
  const play = new LiveGroupPlay({ documents, player: players.own, inventory });
  closers.push(play, groups, games, players, inventory);
  const shop = new Shop({ playerId, documents, catalog, inventory, analytics });
  return { playerId, documents, own: players.own, inventory, games, editor, membership, play, shop };
}
type Phone = Awaited<ReturnType<typeof join>>;

let [ada, bo] = [] as unknown as [Phone, Phone];
const word = { ...newWord(), word: 'CAT' };
const finished = { canvasSize: { width: 10, height: 10 }, endedAt: Timestamp.now(), drawingTime: 1 };
const stored = async (...path: string[]) => (await game.commits.run(({ commit }) => commit.get(path))).answer;

test('two players meet, draw, guess and shop as on the local backend', async () => {
  [ada, bo] = await Promise.all([join('ada'), join('bo')]);
  const model = ada.games.newGameModel(bo.playerId, 'friends');
  const drawing = newGameDrawing(model.id, '', ada.playerId, word);
  const data = gameDrawingToMap({ ...drawing, meta: { ...drawing.meta, ...finished } });
  await ada.documents.set(['drawings_v3', drawing.id], data);
  expect(await ada.games.sendDrawingTurn(model, drawing.id)).toBe('stored');

  const isTheirs = ({ myCanvasState }: { myCanvasState: string }) => myCanvasState === 'guess';
  const list = await firstValueFrom(bo.games.gameList.pipe(filter((games) => games.some(isTheirs))));
  const theirs = list.find(isTheirs)!;
  const guess = newGuessRecord({ dkey: drawing.id, word: 'CAT', pid: bo.playerId, gid: theirs.id, cid: '' });
  const result = { guessed: true, previousStreak: 0, guessTime: 5 };
  const earn = (batch: WriteBatch) => void bo.inventory.earnCoinsIn(batch, 4);
  expect(await bo.games.saveGuessTurn(theirs, { ...guess, result }, earn)).toBe('stored');
  expect(theirs).toMatchObject({ myCanvasState: 'draw', game: { streak: 1 } });

  expect(notify.mock.calls.map(([playerId, { body }]) => [playerId, body])).toEqual([
    [bo.playerId, 'Ada has sent you a drawing to guess!'],
    [ada.playerId, 'Bo has guessed your drawing. See how!'],
  ]);
  expect((await stored('users', ada.playerId))?.stats).toEqual({ drawings: 1, games: 1, drawingsGuessed: 1 });
  expect((await stored('player_cohorts', ada.playerId))?.retention).toBe('new');

  const [, pack] = bo.shop.basicColorPacks;
  expect(bo.shop.purchaseColorPack({ ...pack!, price: 60 })).toBe('success');
  await vi.waitFor(async () =>
    expect((await stored('inventory', bo.playerId))?.currency).toMatchObject({ coins: 44 }),
  );
});

test('two phones of a player that start a game with the same opponent at once start one', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const arrived: Array<() => void> = [];
  let isGated = false;
  /** Holds the first request until that of the other phone has arrived, too. */
  const carry = async (work: () => Promise<string[]>) => {
    if (isGated && arrived.length < 2) {
      await new Promise<void>((go) => arrived.push(go) === 2 && arrived.forEach((release) => void release()));
    }
    return work();
  };
  const phones = [0, 1].map(() => {
    const { documents } = game.connect('eve', carry);
    const repository = new GamesRepository(documents, 'eve');
    const games = new LiveGames({ playerId: 'eve', repository, watchPlayer: () => EMPTY });
    closers.push(games);
    const model = games.newGameModel('dan', 'friends');
    return { documents, games, model, drawing: newGameDrawing(model.id, '', 'eve', word) };
  });
  for (const { documents, drawing } of phones) {
    const data = gameDrawingToMap({ ...drawing, meta: { ...drawing.meta, ...finished } });
    await documents.set(['drawings_v3', drawing.id], data);
  }
  isGated = true;
  const outcomes = await Promise.all(
    phones.map(({ games, model, drawing }) => games.sendDrawingTurn(model, drawing.id)),
  );
  expect(outcomes.sort()).toEqual(['movedOn', 'stored']);
  expect(arrived).toHaveLength(2);
});

test('a group is created and joined, and a canvas passes from one member to another', async () => {
  await game.commits.run(({ commit }) => {
    for (const { playerId } of [ada, bo]) commit.update(['users', playerId], [[['level'], 20]]);
  });
  await vi.waitFor(() => expect([ada, bo].map(({ own }) => own.currentPlayer.user.level)).toEqual([20, 20]));
  const made = await ada.editor.createGroupWithPayment({
    type: 'private',
    name: 'Owls',
    photo: pngOf(1, 1),
  });
  if (typeof made === 'string') throw new Error(made);
  expect(storeFile).toHaveBeenCalledOnce();
  const groupId = made.group.id;
  expect(await bo.membership.joinGroup(groupId)).toBe('joined');
  const collection = ['groups', groupId, 'slots'];
  const [slot] = await ada.documents.query({ collection });
  const claims = await Promise.all([ada, bo].map(({ play }) => play.claimSlot(groupId, slot!.id)));
  expect(claims.sort()).toEqual(['claimed', 'taken']);
  const canvas = (await ada.documents.get(slot!.path)).data!;
  const [artist, guesser] = canvas.turn === ada.playerId ? [ada, bo] : [bo, ada];
  const turn = (canvas.turnTs as Timestamp).toMillis();
  const drawing = newGroupDrawing(groupId, slot!.id, turn, artist.playerId, word);
  const whole = { ...drawing, meta: { ...drawing.meta, ...finished } };
  expect(await artist.play.hangDrawing(whole)).toBe('up');
  expect(await guesser.play.submitGroupGuess(whole, { isSolved: true })).toMatchObject({ firstGuess: true });
  expect(await stored(...slot!.path)).toMatchObject({ state: 'draw', turn: guesser.playerId });
  const race = await stored('present_goals', `${groupId}.weeklyRace`);
  const { playerContribution } = (await stored('groups', groupId, 'weeklyRace', String(race?.goalId)))!;
  expect(Object.keys(playerContribution as object).sort()).toEqual([ada.playerId, bo.playerId].sort());
});

test('only pictures that phones can show are stored', async () => {
  const { accounts, files } = game.connect() as Backend;
  const path = `profile/avatar/${accounts.currentUser.uid}.png`;
  const store = (contentType: string, side: number) => files.upload(path, pngOf(side, side), { contentType });
  await expect(store('text/html', 9)).rejects.toMatchObject({ code: 'invalid-argument' });
  await expect(store('image/png', 30_000)).rejects.toMatchObject({ code: 'invalid-argument' });
  await store('image/png', 9);
});
