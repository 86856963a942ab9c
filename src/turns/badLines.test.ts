import { EMPTY, filter, firstValueFrom, NEVER } from 'rxjs';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { WebSocket } from 'ws';
import { finishedDrawing, storeDrawing } from '../../server/testing/finishedDrawing';
import { startTestServer, type TestServer } from '../../server/testing/testServer';
import { Outbox } from '../backend/connection/Outbox';
import { connectLocalBackend, type SocketClass } from '../backend/local/LocalBackend';
import { basePath } from '../backend/shared/protocol';
import { type KeyValueStorage, memoryStorage } from '../backend/storage';
import { Timestamp } from '../backend/Timestamp';
import { GameChat } from '../data/chat/GameChat';
import { saveGameDrawing } from '../data/drawings/saveGameDrawing';
import { uploadDrawing } from '../data/drawings/uploadDrawing';
import { completeLevel } from '../data/events/eventRules';
import { LiveEvents } from '../data/events/LiveEvents';
import { GamesRepository } from '../data/games/GamesRepository';
import { LiveGames } from '../data/games/LiveGames';
import { drawingToGuess, watchedPlayback } from '../data/games/turnRules';
import { openTestEconomy } from '../data/inventory/openTestEconomy';
import { actionXp } from '../data/progression/LevelRewardTable';
import { gameDrawingToMap, groupDrawingToMap } from '../records/DrawingData';
import { documentPath } from '../records/documentPath';
import { eventProgressShape, eventShape, noEventProgress } from '../records/events/EventRecord';
import { gameDataToJson, readGameData } from '../records/GameData';
import { newGuessRecord } from '../records/GuessRecord';
import { readPlayerInventory } from '../records/PlayerInventory';
import { AppAnalytics } from '../registry/contracts/AppAnalytics';
import { Backend } from '../registry/contracts/Backend';
import { ChatService } from '../registry/contracts/ChatService';
import { FeatureLoader } from '../registry/contracts/FeatureLoader';
import { FtueProgressService } from '../registry/contracts/FtueProgressService';
import { GamesService } from '../registry/contracts/GamesService';
import { GroupPlayService } from '../registry/contracts/GroupPlayService';
import { InventoryService } from '../registry/contracts/InventoryService';
import { LevelProgressionService } from '../registry/contracts/LevelProgressionService';
import { OwnPlayer } from '../registry/contracts/OwnPlayer';
import { Players } from '../registry/contracts/Players';
import type { PreferenceStore } from '../registry/contracts/PreferenceStore';
import { StorageService } from '../registry/contracts/StorageService';
import { WordService } from '../registry/contracts/WordService';
import { closePlayerScope, openPlayerScope } from '../registry/services';
import { nextPaint } from '../state/waits';
import { finishPendingMoves } from './finishPendingMoves';
import { GameGuess } from './guess/GameGuess';
import { pendingMoveKeys } from './pendingMoveKeys';
import { moveKey, type PendingMove, savePendingMove } from './pendingMoves';

// There is no canvas in this test environment.
vi.mock('../drawing/renderDrawingPng', () => ({ renderDrawingPng: async () => undefined }));

let server: TestServer;
beforeAll(async () => {
  vi.stubGlobal('requestAnimationFrame', (run: () => void) => setTimeout(run, 16));
  vi.stubGlobal('cancelAnimationFrame', clearTimeout);
  server = await startTestServer();
});
afterAll(() => server.close());

const isCommit = (message: unknown) => /"op":"commit"/.test(String(message));

/** Everything that changes documents arrives twice, and so does its answer. */
class DoublingSocket extends WebSocket {
  override send(message: string): void {
    super.send(message);
    if (isCommit(message)) super.send(message);
  }
}

/** Whatever changes documents is never answered. */
class DeafSocket extends WebSocket {
  private readonly unanswered = new Set<string>();

  override send(message: string): void {
    if (isCommit(message)) this.unanswered.add(JSON.parse(message).id);
    super.send(message);
  }

  override emit(event: string | symbol, ...facts: unknown[]): boolean {
    const isLost = event === 'message' && this.unanswered.has(JSON.parse(String(facts[0])).id);
    return isLost ? false : super.emit(event, ...facts);
  }
}

async function openPhone(storage: KeyValueStorage, Socket: typeof WebSocket = WebSocket) {
  const url = `${server.url}${basePath}`;
  const backend = connectLocalBackend({ url, storage, WebSocket: Socket as unknown as SocketClass });
  const { uid: id } = backend.accounts.currentUser.uid
    ? backend.accounts.currentUser
    : await backend.accounts.signInAnonymously();
  const economy = await openTestEconomy(backend, id);
  const repository = new GamesRepository(backend.documents, id);
  const games = new LiveGames({ playerId: id, repository, watchPlayer: () => EMPTY });
  const deaf = new Proxy({}, { get: () => () => undefined });
  const scope = openPlayerScope();
  const services = [
    [Backend, { documents: backend.documents }],
    [AppAnalytics, deaf],
    [WordService, deaf],
    [Players, deaf],
    [StorageService, deaf],
    [FeatureLoader, deaf],
    [FtueProgressService, { doneSteps: [] }],
    [ChatService, new GameChat(backend.documents, id)],
    [GamesService, games],
    [OwnPlayer, economy.players.own],
    [InventoryService, economy.inventory],
    [LevelProgressionService, economy.levels],
  ] as const;
  for (const [key, value] of services) scope.register(key as typeof AppAnalytics, value as AppAnalytics);
  return { id, games, scope, ...economy };
}

async function newPlayer(): Promise<KeyValueStorage> {
  const storage = memoryStorage();
  const { backend, players, inventory } = await openPhone(storage);
  await players.creation.createPlayerFromDisplayName('', '');
  await firstValueFrom(inventory.states);
  backend.close();
  return storage;
}

/** Returns this week's event. Next week's is stored, too, but pays nothing yet. */
function runningEvent() {
  server.services.runFirstJobs();
  const stored = server.services.store.query({ collection: ['events'] });
  return stored.map(({ data }) => eventShape.read(data)).find(({ start }) => start.toMillis() <= Date.now())!;
}

/** Guesses the last level of the event, which also opens its first box: 15 coins. */
function winEvent({ id, backend, levels }: Awaited<ReturnType<typeof openPhone>>): void {
  const event = runningEvent();
  const progress = { ...noEventProgress, level: event.data.levelCount - 1, token: 6 };
  server.services.commits.run((documents) =>
    documents.set(documentPath('private_user/events', id, event.id), eventProgressShape.write(progress)),
  );
  const events = new LiveEvents({
    playerId: id,
    documents: backend.documents,
    config: { getRemoteString: async () => '', configUpdates: NEVER },
    preferences: {} as PreferenceStore,
    progression: levels,
  });
  void events.storeLevel({ event, progress, isStarted: true }, completeLevel(event, progress, 3));
  events.close();
}

test.each([
  ['arrives twice', DoublingSocket],
  ['is never answered, and the game is closed', DeafSocket],
])('a turn, an event, their rewards and purchases count once if all that %s', async (_, Socket) => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const artist = await openPhone(await newPlayer());
  const storage = await newPlayer();
  const phone = await openPhone(storage, Socket);
  const { id, games, inventory, levels, shop } = phone;
  const before = await firstValueFrom(inventory.states);
  void levels.handleLevelUp(0);
  await firstValueFrom(levels.progress.pipe(filter(({ level }) => level === 1)));

  const sent = artist.games.newGameModel(id, 'friends');
  const drawing = storeDrawing(server, artist.id, { gameId: sent.id, word: { word: 'CAT', coinReward: 4 } });
  expect(await artist.games.sendDrawingTurn(sent, drawing.id)).toBe('stored');
  const [game] = await firstValueFrom(games.gameList.pipe(filter(({ length }) => length > 0)));
  const guess = new GameGuess(game!, drawing);
  for (const letter of 'CAT') {
    const index = guess.round.stage.board.pool.findIndex((tile) => tile?.letter === letter);
    guess.round.add({ type: 'GuessPlaceLetterEvent', index });
  }
  // Not the one whose colours the event pays.
  const { packName } = runningEvent().data.reward.colorPack!;
  const pack = shop.basicColorPacks.findLast(({ title }) => title !== packName)!;
  expect(shop.purchaseColorPack({ ...pack, price: 60 })).toBe('success');
  expect(shop.buyColors([0xff00ff00], 2, 10, 'recommended_color')).toBe('success');
  expect([inventory.spendCoins(5, 'hint'), inventory.spendBoost('hint')]).toEqual(['success', 'success']);
  void inventory.grantReward({ coins: 20 }, 'shopw2e');
  levels.addActionXp('drawEasy');
  winEvent(phone);

  const read = (path: Parameters<typeof server.services.store.get>[0]) =>
    server.services.store.get(path)?.data;
  const stored = () => {
    const { coins, powerups, colors } = readPlayerInventory(read(documentPath('inventory', id))!);
    const progress = read(documentPath('private_user', id)) as {
      featureData: { playerProgress: { xp: number } };
    };
    const count = (...collection: string[]) => server.services.store.query({ collection }).length;
    return {
      coins,
      hints: powerups.hint,
      eventColors: colors.filter(({ count }) => count === 5).length,
      xp: progress.featureData.playerProgress.xp,
      purchases: count('inventory', id, 'purchases'),
      messages: count('games_v1', game!.id, 'chat'),
    };
  };
  const gift = levels.levelRewardAt(0);
  const paid = {
    coins: before.coins + gift.coin + 4 - 60 - 10 - 5 + 20 + 15,
    hints: before.powerups.hint + gift.hint - 1,
    eventColors: 5,
    xp: actionXp.guessEasy + actionXp.drawEasy,
    purchases: 1,
  };
  await vi.waitFor(() => expect(stored()).toMatchObject(paid), 5000);

  openPlayerScope();
  guess.close();
  phone.backend.close();
  // A closed game does nothing any more, but here its last frame is still due.
  await nextPaint();
  const reopened = await openPhone(storage);
  await finishPendingMoves();
  await vi.waitFor(() => expect(new Outbox(storage).open(id)).toEqual([]));
  expect(stored()).toEqual({ ...paid, messages: 1 });
  expect(reopened.refused).toEqual([]);
});

test.each([
  ['sent, although the friend has watched the last guess meanwhile', undefined],
  ['not sent after one from another phone', 'other'],
  ['paid for if it had arrived and only the answer was lost', 'saved'],
])('a drawing that was saved when the game was closed is %s', async (_, arrived) => {
  const friend = await openPhone(await newPlayer());
  const { id, games } = await openPhone(await newPlayer());
  const begun = friend.games.newGameModel(id, 'friends');
  const { id: dkey } = storeDrawing(server, friend.id, { gameId: begun.id });
  expect(await friend.games.sendDrawingTurn(begun, dkey)).toBe('stored');
  const [game] = await firstValueFrom(games.gameList.pipe(filter(({ length }) => length > 0)));
  const record = newGuessRecord({ dkey, word: 'CAT', pid: id, gid: begun.id, cid: '' });
  record.result = { guessed: true, previousStreak: 0, guessTime: 0 };
  expect(await games.saveGuessTurn(game!, record)).toBe('stored');

  const [saved, other] = [0, 1].map(() => storeDrawing(server, id, { gameId: begun.id }).id);
  const facts = { drawingNumber: 1, usedColors: [], suggestedColors: [], inspirationUsed: false };
  const about = { game: game!.game!, isNewGame: false, matchId: '', facts };
  const move: PendingMove = { type: 'drawing', drawingId: saved!, ...about };
  savePendingMove(moveKey(id, move), move);
  const latest = arrived === 'other' ? other! : saved!;
  if (arrived) expect(await games.sendDrawingTurn(game!, latest)).toBe('stored');
  const path = documentPath('games_v1', begun.id);
  server.services.commits.run((documents) => {
    const watched = watchedPlayback(readGameData(documents.get(path)!), friend.id, Timestamp.now());
    documents.set(path, gameDataToJson(watched!));
  });

  await vi.waitFor(() => expect(game!.game!.canvasData[friend.id]?.state).not.toBe('playback'));

  await finishPendingMoves();
  const stored = readGameData(server.services.store.get(path)!.data);
  expect(drawingToGuess(stored, friend.id)).toBe(latest);
  const told = () => server.services.store.query({ collection: ['games_v1', begun.id, 'chat'] });
  await vi.waitFor(() => expect(told()).toHaveLength(arrived === 'other' ? 0 : 1));
});

test('a drawing that was on its way when the game was closed is sent only once more', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const friend = await openPhone(await newPlayer());
  const storage = await newPlayer();
  let [copies, isSlow] = [0, true];
  /** On a slow line the game is closed before the drawing has arrived. */
  class CountingSocket extends WebSocket {
    override send(message: string): void {
      const isDrawing = isCommit(message) && /drawings_v3/.test(message);
      if (isDrawing) copies += 1;
      if (!isDrawing || !isSlow) super.send(message);
    }
  }
  const { id, games, backend } = await openPhone(storage, CountingSocket);
  const game = games.newGameModel(friend.id, 'friends');
  const drawing = finishedDrawing(id, { gameId: game.id });
  const facts = { drawingNumber: 1, usedColors: [], suggestedColors: [], inspirationUsed: false };
  const place = { game: game.game!, isNewGame: true, matchId: '' };
  const saved = { drawingId: drawing.id, drawing: gameDrawingToMap(drawing) };
  const move: PendingMove = { type: 'drawing', ...saved, ...place, facts };
  savePendingMove(moveKey(id, move), move);
  void saveGameDrawing(backend.documents, drawing, new AbortController().signal).catch(() => {});
  await vi.waitFor(() => expect(copies).toBe(1));
  backend.close();

  isSlow = false;
  await openPhone(storage, CountingSocket);
  await finishPendingMoves();
  expect([pendingMoveKeys(id), copies]).toEqual([[], 2]);
});

test('a guest’s drawing for a group arrives although they sign out in another tab while it is being sent', async () => {
  class SlowSocket extends WebSocket {
    override send(message: string): void {
      if (!isCommit(message)) super.send(message);
    }
  }
  const storage = await newPlayer();
  const { id, backend } = await openPhone(storage, SlowSocket);
  const drawing = { ...finishedDrawing(id), groupId: 'group', slotId: 'canvas', turn: 1 };
  const { signal } = new AbortController();
  void uploadDrawing(backend.documents, drawing.id, groupDrawingToMap(drawing), signal).catch(() => {});
  const otherTab = await server.connect(storage);
  await otherTab.accounts.signOut();
  expect(server.services.store.get(documentPath('drawings_v3', drawing.id))).toBeDefined();
});

test.each(['its player signs out', 'the backend fails'])(
  'a drawing for a group stays saved if %s while it is being sent',
  async (trouble) => {
    vi.spyOn(console, 'error').mockImplementation(() => {});
    const { id, scope, backend } = await openPhone(await newPlayer());
    const setSending = (_slotId: string, isSending: boolean) => {
      if (!isSending) return;
      if (trouble === 'the backend fails') {
        vi.spyOn(server.services.commits, 'runOnce').mockImplementationOnce(() => {
          throw new Error('No');
        });
      } else {
        void backend.accounts.signOut();
        closePlayerScope();
      }
    };
    scope.register(GroupPlayService, { setSending } as unknown as GroupPlayService);
    const facts = { drawingNumber: 1, usedColors: [], suggestedColors: [], inspirationUsed: false };
    const move: PendingMove = { type: 'groupDrawing', drawingId: 'drawing', drawing: {}, place: {}, facts };
    savePendingMove(moveKey(id, move), move);
    await finishPendingMoves();
    expect(pendingMoveKeys(id)).toHaveLength(1);
  },
);

test('a guess and its playback that an older version stored, but didn’t pay any more, are paid once', async () => {
  const [artistStorage, guesserStorage] = [await newPlayer(), await newPlayer()];
  const artist = await openPhone(artistStorage);
  const guesser = await openPhone(guesserStorage);
  const sent = artist.games.newGameModel(guesser.id, 'friends');
  const drawing = storeDrawing(server, artist.id, { gameId: sent.id, word: { word: 'CAT', coinReward: 4 } });
  expect(await artist.games.sendDrawingTurn(sent, drawing.id)).toBe('stored');
  const [game] = await firstValueFrom(guesser.games.gameList.pipe(filter(({ length }) => length > 0)));
  const { colors: _, ...word } = drawing.meta.word;
  const record = newGuessRecord({ dkey: drawing.id, word: 'CAT', pid: guesser.id, gid: sent.id, cid: '' });
  record.result = { guessed: true, previousStreak: 0, guessTime: 0 };
  expect(await guesser.games.saveGuessTurn(game!, record)).toBe('stored');
  const { games } = await openPhone(artistStorage);
  const [guessed] = await firstValueFrom(games.gameList.pipe(filter(({ length }) => length > 0)));
  expect(await games.handBackTurn(guessed!)).toBe('stored');

  const about = { gameId: sent.id, word };
  const moves = [
    [artistStorage, { ...about, type: 'playback', drawingId: drawing.id }],
    [guesserStorage, { ...about, type: 'guess', record }],
  ] as const;
  for (const [storage, move] of moves) {
    const { id, inventory } = await openPhone(storage);
    const { coins } = await firstValueFrom(inventory.states);
    savePendingMove(moveKey(id, move), move);
    for (let starts = 0; starts < 2; starts++) await finishPendingMoves();
    await vi.waitFor(() => expect(new Outbox(storage).open(id)).toEqual([]));
    const stored = server.services.store.get(documentPath('inventory', id))!.data;
    expect(readPlayerInventory(stored).coins).toBe(coins + 4);
  }
});
