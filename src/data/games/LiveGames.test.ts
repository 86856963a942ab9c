import { EMPTY, filter, firstValueFrom } from 'rxjs';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { gameRules } from '../../../server/documents/rules/games';
import { games as gameFunctions } from '../../../server/functions/games';
import { changeAfterReads } from '../../../server/testing/changeAfterReads';
import { expectLog } from '../../../server/testing/expectLog';
import { storeDrawing } from '../../../server/testing/finishedDrawing';
import { startTestServer, type TestServer } from '../../../server/testing/testServer';
import type { Backend } from '../../backend/Backend';
import { memoryStorage } from '../../backend/storage';
import { Timestamp } from '../../backend/Timestamp';
import { type GuessRecord, newGuessRecord } from '../../records/GuessRecord';
import type { GameModel } from './GameModel';
import { GamesRepository } from './GamesRepository';
import { LiveGames } from './LiveGames';
import { MatchQueue } from './MatchQueue';
import { isDrawingWanted, isGuessWanted } from './turnRules';

interface Phone {
  readonly playerId: string;
  readonly backend: Backend;
  readonly repository: GamesRepository;
  readonly games: LiveGames;
  readonly notices: string[];
}

let server: TestServer;
const phones: Phone[] = [];

async function signIn(): Promise<Phone> {
  const backend = await server.connect();
  const { uid } = await backend.accounts.signInAnonymously();
  return openPhone(backend, uid);
}

async function openPhone(backend: Backend, playerId: string): Promise<Phone> {
  const repository = new GamesRepository(backend.documents, playerId);
  const notices: string[] = [];
  const games = new LiveGames({
    playerId,
    repository,
    watchPlayer: () => EMPTY,
    onDrawingReceived: (gameId) => notices.push(gameId),
  });
  await firstValueFrom(games.gameList);
  const phone = { playerId, backend, repository, games, notices };
  phones.push(phone);
  return phone;
}

/** Waits until the phone has a game in this state, and returns it. */
const standing = async ({ games }: Phone, state: string, gameId?: string): Promise<GameModel> => {
  const isIt = (model: GameModel) => model.myCanvasState === state && (!gameId || model.id === gameId);
  const list = await firstValueFrom(games.gameList.pipe(filter((models) => models.some(isIt))));
  return list.find(isIt)!;
};

function send({ playerId, games }: Phone, game: GameModel, drawingId: string) {
  storeDrawing(server, playerId, { id: drawingId });
  return games.sendDrawingTurn(game, drawingId);
}

const guessOf = ({ id: gid }: GameModel, dkey: string, guessed = true): GuessRecord => ({
  ...newGuessRecord({ dkey, word: 'CAT', pid: '', gid, cid: '' }),
  result: { guessed, previousStreak: 0, guessTime: 0 },
});

beforeEach(async () => {
  server = await startTestServer({ rules: gameRules, topics: [gameFunctions] });
});
afterEach(async () => {
  for (const { games } of phones.splice(0)) games.close();
  await server.close();
});

test('a game is started although others change the lists of its players all the time', async () => {
  const [ada, bo] = [await signIn(), await signIn()];
  const list = ['users', bo.playerId, 'games', 'gameList'];
  const change = () => server.services.commits.run((commit) => commit.set(list, { gameIds: [] }));
  change();
  changeAfterReads(ada.backend.documents, change);
  const game = ada.games.newGameModel(bo.playerId, 'friends');
  expect(await send(ada, game, 'one')).toBe('stored');
});

test('two phones play a round and see each move at once', async () => {
  const [ada, bo] = [await signIn(), await signIn()];
  const game = ada.games.newGameModel(bo.playerId, 'friends');
  expect(ada.games.loadedGames()).toEqual([]);
  expect(await send(ada, game, 'one')).toBe('stored');
  expect(game).toMatchObject({ myCanvasState: 'wait', isMyTurn: false, state: { storage: 'store' } });
  expect(ada.games.findGame(bo.playerId)).toBe(game);

  const theirs = await standing(bo, 'guess');
  expect(bo.notices).toEqual([game.id]);
  expect(await bo.games.saveGuessTurn(theirs, guessOf(theirs, 'one'))).toBe('stored');
  expect(theirs.game).toMatchObject({ streak: 1, maxStreak: 1 });
  expect(theirs.myCanvasState).toBe('draw');

  await standing(ada, 'playback');
  expect(await ada.games.handBackTurn(game)).toBe('stored');
  expect(await send(bo, theirs, 'two')).toBe('stored');
  expect(await standing(ada, 'guess')).toBe(game);
  expect(ada.notices).toEqual([game.id]);
  const lists = await Promise.all(
    [ada, bo].map(({ playerId }) => server.services.store.get(['users', playerId, 'games', 'gameList'])),
  );
  expect(lists.map((list) => list?.data)).toEqual([{ gameIds: [game.id] }, { gameIds: [game.id] }]);
});

test('a move that the game no longer waits for changes nothing, one sent twice counts once', async () => {
  const [ada, bo] = [await signIn(), await signIn()];
  const game = ada.games.newGameModel(bo.playerId, 'friends');
  const sent = await Promise.all([send(ada, game, 'one'), send(ada, game, 'one'), send(ada, game, 'other')]);
  expect(sent).toEqual(['stored', 'stored', 'movedOn']);
  const theirs = await standing(bo, 'guess');
  expect(await bo.games.saveGuessTurn(theirs, guessOf(theirs, 'older drawing'))).toBe('movedOn');
  const guess = guessOf(theirs, 'one');
  const guesses = [guess, guess, guessOf(theirs, 'one', false)].map((record) =>
    bo.games.saveGuessTurn(theirs, record),
  );
  expect(await Promise.all(guesses)).toEqual(['stored', 'stored', 'movedOn']);
  expect(theirs.game?.streak).toBe(1);
  const stored = (drawing: string) =>
    server.services.store.get(['drawings_v3', drawing, 'guess_records', bo.playerId])?.data;
  expect(stored('one')).toMatchObject({ id: guess.id, result: { guessed: true } });
  expect(stored('older drawing')).toBeUndefined();
});

test("a player who is drawing learns that the game was deleted or blocked, and sending doesn't restore it", async () => {
  const [ada, bo] = [await signIn(), await signIn()];
  const play = async (drawing: string) => {
    const game = ada.games.newGameModel(bo.playerId, 'friends');
    await send(ada, game, drawing);
    const theirs = await standing(bo, 'guess', game.id);
    await bo.games.saveGuessTurn(theirs, guessOf(theirs, drawing));
    return theirs;
  };
  const deleted = await play('one');
  await ada.backend.documents.delete(['games_v1', deleted.id]);
  expect(await send(bo, deleted, 'two')).toBe('gone');
  expect(deleted.state.storage).toBe('gone');
  expect(bo.games.loadedGames()).toEqual([]);

  const blocked = await play('three');
  expect(await ada.games.blockPlayer(ada.games.findGame(bo.playerId)!)).toBe(true);
  expect(await send(bo, blocked, 'four')).toBe('blocked');
  const again = bo.games.newGameModel(ada.playerId, 'friends');
  expect(await send(bo, again, 'five')).toBe('blocked');
  expect(bo.games.loadedGames()).toEqual([]);
});

test('a turn that was played on another phone is no longer wanted here, also in a new game', async () => {
  const storage = memoryStorage();
  const phone = await server.connect(storage);
  const { uid } = await phone.accounts.signInAnonymously();
  const [ada, bo] = [await openPhone(phone, uid), await signIn()];
  const tablet = await openPhone(await server.connect(storage), uid);
  const begun = tablet.games.newGameModel(bo.playerId, 'friends');
  const isWanted = (drawing: string) => isDrawingWanted(begun.game, ada.playerId, drawing);
  expect(isWanted('tablet')).toBe(true);
  const game = ada.games.newGameModel(bo.playerId, 'friends');
  await send(ada, game, 'phone');
  await expect.poll(() => begun.id).toBe(game.id);
  expect([isWanted('tablet'), isWanted('phone')]).toEqual([false, true]);
  expect(await send(tablet, begun, 'tablet')).toBe('movedOn');

  const theirs = await standing(bo, 'guess', game.id);
  const isGuessed = () => !isGuessWanted(theirs.game, bo.playerId, 'phone');
  expect(isGuessed()).toBe(false);
  await bo.games.saveGuessTurn(theirs, guessOf(theirs, 'phone'));
  await expect.poll(isGuessed).toBe(true);
});

test('a move is refused as outdated, not as blocked, when the rules have changed', async () => {
  expectLog('error', 'A move could not be stored');
  await server.close();
  const games_v1 = { ...gameRules.games_v1!, write: () => false };
  server = await startTestServer({ rules: { ...gameRules, games_v1 }, topics: [gameFunctions] });
  const [ada, bo] = [await signIn(), await signIn()];
  const game = ada.games.newGameModel(bo.playerId, 'friends');
  expect(await send(ada, game, 'one')).toBe('outdated');
});

test('a game is archived for one player, and deleted for both', async () => {
  const [ada, bo] = [await signIn(), await signIn()];
  const game = ada.games.newGameModel(bo.playerId, 'friends');
  await send(ada, game, 'one');
  const theirs = await standing(bo, 'guess');
  const { updatedAt } = theirs.game!;
  const deleted = bo.games.newGameModel('eve', 'friends');
  expect(await bo.games.archiveGames([theirs, deleted])).toBe(true);
  expect([theirs.isGameArchivedByMe, game.isGameArchivedByMe]).toEqual([true, false]);
  expect(theirs.game?.updatedAt).toEqual(updatedAt);
  expect(await bo.games.setGameArchived(theirs, false)).toBe(true);
  expect(theirs.isGameArchivedByMe).toBe(false);

  expect(await bo.games.deleteGame(theirs)).toBe(true);
  expect(bo.games.loadedGames()).toEqual([]);
  await firstValueFrom(ada.games.gameList.pipe(filter((games) => games.length === 0)));
  expect(game.state.storage).toBe('gone');
  const list = server.services.store.get(['users', bo.playerId, 'games', 'gameList']);
  expect(list?.data).toEqual({ gameIds: [] });
});

test("an unreadable game doesn't hide others, and an unmatched request stays open", async () => {
  const logged = vi.spyOn(console, 'error').mockImplementation(() => {});
  const [ada, bo] = [await signIn(), await signIn()];
  const game = ada.games.newGameModel(bo.playerId, 'friends');
  await send(ada, game, 'one');
  server.services.commits.run((documents) =>
    documents.set(['games_v1', 'broken'], { players: [ada.playerId, bo.playerId], status: 'odd' }),
  );
  const phone = await signIn();
  expect((await standing(bo, 'guess')).id).toBe(game.id);
  expect(bo.games.loadedGames()).toHaveLength(1);
  expect(logged).toHaveBeenCalledWith(expect.stringContaining('games_v1/broken'), expect.anything());
  logged.mockRestore();

  storeDrawing(server, phone.playerId, { id: 'drawing' });
  const queue = new MatchQueue(phone.backend.documents, phone.playerId);
  // It was made long before it arrives.
  vi.spyOn(Timestamp, 'now').mockReturnValueOnce(Timestamp.fromMillis(0));
  expect(await queue.requestRandomMatch('wish', 'drawing')).toBe(true);
  expect(await queue.requestRandomMatch('wish', 'drawing')).toBe(true);
  const open = await firstValueFrom(queue.openMatchList.pipe(filter((matches) => matches.length > 0)));
  expect(open).toMatchObject([{ id: 'wish', matched: false }]);
  queue.close();
});

test("players can't move for each other or enter others' games", async () => {
  const [ada, bo, eve] = [await signIn(), await signIn(), await signIn()];
  const game = ada.games.newGameModel(bo.playerId, 'friends');
  await send(ada, game, 'one');
  const path = ['games_v1', game.id];
  const refused = { code: 'permission-denied' };
  await expect(eve.backend.documents.get(path)).rejects.toMatchObject(refused);
  await expect(ada.backend.documents.update(path, [[['turn'], ada.playerId]])).rejects.toMatchObject(refused);
  await expect(bo.backend.documents.update(path, [[['currentStreak'], 9]])).rejects.toMatchObject(refused);
  const archive = (owner: Phone) =>
    [[['gameSettings', 'archiveGameSettings', owner.playerId], true]] as const;
  await expect(bo.backend.documents.update(path, archive(ada))).rejects.toMatchObject(refused);
  await expect(bo.backend.documents.update(path, archive(bo))).resolves.toBeUndefined();
});
