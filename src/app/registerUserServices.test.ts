import { readFileSync } from 'node:fs';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { countWatches } from '../../server/testing/countWatches';
import { expectLog } from '../../server/testing/expectLog';
import { TripCounter } from '../../server/testing/TripCounter';
import { startTestServer, type TestServer } from '../../server/testing/testServer';
import { AppLoading } from '../account/AppLoading';
import { AuthRepository } from '../account/AuthRepository';
import { AuthSession } from '../account/AuthSession';
import type { Backend } from '../backend/Backend';
import { BackendError } from '../backend/BackendError';
import { connectLocalBackend } from '../backend/local/LocalBackend';
import { basePath } from '../backend/shared/protocol';
import { memoryStorage } from '../backend/storage';
import { sentDrawing } from '../data/games/turnRules';
import { newCanvas, turnOf } from '../data/groups/canvasRules';
import { newGroupRecord } from '../data/groups/createGroup';
import { InAppNotifications } from '../notifications/InAppNotifications';
import { gameDrawingToMap, groupDrawingToMap, newGameDrawing, newGroupDrawing } from '../records/DrawingData';
import { gameDataToJson, newGameData } from '../records/GameData';
import { newGuessRecord } from '../records/GuessRecord';
import { groupShape } from '../records/groups/Group';
import { emptySlotGuessData, groupSlotShape, slotGuessDataShape } from '../records/groups/GroupSlot';
import { isEmptyPlayer } from '../records/PlayerRecord';
import { newWord } from '../records/Word';
import { AppAnalytics } from '../registry/contracts/AppAnalytics';
import { Backend as BackendKey } from '../registry/contracts/Backend';
import { FeatureLoader } from '../registry/contracts/FeatureLoader';
import { GamesService } from '../registry/contracts/GamesService';
import { GroupPlayService } from '../registry/contracts/GroupPlayService';
import { InAppNotificationService } from '../registry/contracts/InAppNotificationService';
import { InventoryService } from '../registry/contracts/InventoryService';
import { LevelProgressionService } from '../registry/contracts/LevelProgressionService';
import { OwnPlayer } from '../registry/contracts/OwnPlayer';
import { PlayerCreation } from '../registry/contracts/PlayerCreation';
import { Players } from '../registry/contracts/Players';
import { PreferenceStore } from '../registry/contracts/PreferenceStore';
import { WordService } from '../registry/contracts/WordService';
import { appScope, closePlayerScope, hasService, service } from '../registry/services';
import { isVersionBelow } from '../services/update/version';
import { finishPendingMoves } from '../turns/finishPendingMoves';
import { FinishedGuess } from '../turns/guess/FinishedGuess';
import { moveKey, type PendingMove, savePendingMove } from '../turns/pendingMoves';
import { RemoteConfig } from './RemoteConfig';
import { loadNameLists, registerUserServices } from './registerUserServices';
import { UserServicesSignal } from './UserServicesSignal';

// Node has no canvas.
vi.mock('../drawing/renderDrawingPng', () => ({ renderDrawingPng: async () => undefined }));
vi.mock('@capacitor/app', () => ({ App: { addListener: async () => ({ remove: () => {} }) } }));

let server: TestServer;
/** The line of a phone whose files travel with its messages. */
let line: TripCounter | undefined;
beforeAll(async () => {
  // Reads the game's own files from the disk, since nothing serves them here.
  const { fetch } = globalThis;
  vi.stubGlobal('fetch', async (address: string) => {
    if (!address.startsWith('/')) return fetch(address);
    await line?.travel();
    return new Response(readFileSync(`.${address}`));
  });
  server = await startTestServer();
  server.services.runFirstJobs();
  const nothing = () => undefined;
  const deaf = new Proxy({}, { get: () => nothing });
  appScope.register(AppAnalytics, deaf as AppAnalytics);
  appScope.register(PreferenceStore, deaf as PreferenceStore);
  appScope.register(InAppNotificationService, new InAppNotifications(async () => undefined));
});
afterAll(async () => {
  // Requests that are still pending fail now and log errors.
  vi.spyOn(console, 'error').mockImplementation(() => {});
  await server.close();
});

async function playAs(phone: Backend, name: string): Promise<string> {
  const identity = { provider: 'facebook.com', subject: name, name, friends: [] } as const;
  const token = server.services.providerTokens.issue(identity);
  const { uid } = await phone.accounts.signInWithCredential({ provider: identity.provider, token });
  registerUserServices(uid, phone);
  const player = service(OwnPlayer);
  if (isEmptyPlayer(await player.loadCurrentPlayer()))
    await service(PlayerCreation).createPlayerFromDisplayName(name, '');
  await service(WordService).loaded();
  expect(player.currentPlayer.user).toMatchObject({ id: uid, displayName: name });
  return uid;
}

test('two players take turns on one phone twenty times and leave nothing behind', async () => {
  const phone = await server.connect();
  const touched: { while: string; path: string }[] = [];
  let playing = '';
  server.services.commits.onCommit((changes) => {
    for (const path of changes.keys()) touched.push({ while: playing, path });
  });
  const ids: Record<string, string> = {};
  const countTimers = () => process.getActiveResourcesInfo().filter((kind) => kind === 'Timeout').length;
  const timersBefore = countTimers();
  const rounds = 20;
  for (let round = 0; round < rounds; round++) {
    playing = round % 2 ? 'Ada' : 'Bob';
    const id = await playAs(phone, playing);
    expect(ids[playing] ?? id).toBe(id);
    ids[playing] = id;
    expect(countWatches(server)).toBeGreaterThan(0);
    closePlayerScope();
    // Pages that are closing may render once more, so the last services stay available.
    expect([hasService(OwnPlayer), service(OwnPlayer).playerId]).toEqual([false, id]);
    await vi.waitFor(() => expect(countWatches(server)).toBe(0));
    await phone.accounts.signOut();
    playing = '';
  }
  // A few timers belong to the connection and to `waitFor` itself; a leak would leave at least one for each round.
  await vi.waitFor(() => expect(countTimers() - timersBefore).toBeLessThan(rounds / 2));
  for (const [one, other] of [
    ['Ada', 'Bob'],
    ['Bob', 'Ada'],
  ] as const) {
    const others = touched.filter((change) => change.while === one && change.path.includes(ids[other]!));
    expect(others).toEqual([]);
  }
});

test('moves that were cut short when the game was closed are made and paid once', async () => {
  const phone = await server.connect();
  appScope.register(BackendKey, phone);
  const id = await playAs(phone, 'Eve');
  const { commits, store } = server.services;
  const { colors: _, ...word } = { ...newWord(), word: 'CAT', coinReward: 4 };
  const received = newGameData('dan', id, 'friends');
  const begun = newGameData(id, 'flo', 'friends');
  const drawing = newGameDrawing(begun.id, '', id, word);
  const meta = {
    ...drawing.meta,
    canvasSize: { width: 1, height: 1 },
    endedAt: begun.createdAt,
    drawingTime: 0,
  };
  commits.run((documents) => {
    documents.update(['users', id], [[['level'], 1]]);
    documents.set(
      ['games_v1', received.id],
      gameDataToJson(sentDrawing(received, 'dan', 'theirs', received.createdAt)!),
    );
    documents.set(['drawings_v3', drawing.id], gameDrawingToMap({ ...drawing, meta }));
    const canvas = { ...newCanvas('owls'), id: 'canvas', state: 'draw', turn: id } as const;
    documents.set(['groups', 'owls', 'slots', 'canvas'], groupSlotShape.write(canvas));
    const owls = newGroupRecord('owls', 'dan', { type: 'private', name: 'Owls' });
    documents.set(['groups', 'owls'], groupShape.write({ ...owls, memberIds: ['dan', id] }));
    const up = {
      ...newCanvas('owls'),
      id: 'up',
      state: 'guess',
      turn: 'dan',
      turnDrawingKey: 'owl',
    } as const;
    documents.set(['groups', 'owls', 'slots', 'up'], groupSlotShape.write(up));
    const guesses = slotGuessDataShape.write({ ...emptySlotGuessData, artistId: 'dan', wordPoints: 5 });
    documents.set(['groups', 'owls', 'slots', 'up', 'guess_data', 'owl'], guesses);
  });
  const turn = turnOf(groupSlotShape.read(store.get(['groups', 'owls', 'slots', 'canvas'])!.data));
  // One drawing was never sent; the other one's canvas was taken by another member.
  const [lost, late] = [turn, 0].map((at) =>
    groupDrawingToMap({ ...newGroupDrawing('owls', 'canvas', at, id, word), meta }),
  );
  commits.run((documents) => documents.set(['drawings_v3', String(late!.id)], late!));
  const record = newGuessRecord({ dkey: 'theirs', word: 'CAT', pid: id, gid: received.id, cid: '' });
  record.result = { guessed: true, previousStreak: 0, guessTime: 0 };
  const facts = { drawingNumber: 2, usedColors: [], suggestedColors: [], inspirationUsed: false };
  const moves: PendingMove[] = [
    { type: 'guess', gameId: received.id, word, record, isPaidWhenStored: true },
    { type: 'drawing', drawingId: drawing.id, game: begun, isNewGame: true, matchId: '', facts },
    ...[lost!, late!].map(
      (drawing) =>
        ({ type: 'groupDrawing', drawingId: String(drawing.id), drawing, place: {}, facts }) as const,
    ),
    {
      type: 'groupGuess',
      drawing: { id: 'owl', groupId: 'owls', slotId: 'up' },
      guess: { place: { group_id: 'owls' }, gameType: 'group', streak: 0, maxStreak: 0, word },
    },
  ];
  const coins = () => service(InventoryService).inventory.coins;
  await vi.waitFor(() => expect(coins()).toBe(100));
  for (const move of moves) savePendingMove(moveKey(id, move), move);
  // The guess was saved, but its response got lost; the drawing was never sent.
  const game = await service(GamesService).cachedGame(received.id);
  expect(await new FinishedGuess(game!, word, record).store()).toBe('stored');
  await service(FeatureLoader).open('groups');
  // The game has to be updated first. Nothing is lost until then.
  expectLog('error', 'A move of the last run cannot be finished');
  const read = phone.documents.get.bind(phone.documents);
  const refusing = vi.spyOn(phone.documents, 'get').mockImplementation(async (path) => {
    if (path[0] === 'drawings_v3') throw new BackendError('outdated', 'New rules');
    return read(path);
  });
  await finishPendingMoves();
  refusing.mockRestore();
  const sending: string[] = [];
  service(GroupPlayService).sendingSlots.subscribe((slots) => void sending.push([...slots].join()));
  await Promise.all([finishPendingMoves(), finishPendingMoves()]);
  await finishPendingMoves();
  // Meanwhile the player could not draw on that canvas again.
  expect(sending).toEqual(['', 'canvas', '', 'canvas', '']);
  await vi.waitFor(() => expect(service(LevelProgressionService).currentXp).toBe(20));
  expect(coins()).toBe(104);
  expect(store.get(['groups', 'owls', 'slots', 'up'])?.data).toMatchObject({ state: 'draw', turn: id });
  expect(store.get(['games_v1', received.id])?.data).toMatchObject({ currentStreak: 1, turn: id });
  expect(store.get(['games_v1', begun.id])?.data).toMatchObject({ turn: 'flo' });
  closePlayerScope();
});

/** Starts the game on a phone as `registerAppServices` does, up to the page that follows the loading screen. */
function startLoading(phone: Backend): AppLoading {
  const analytics = service(AppAnalytics);
  const config = new RemoteConfig(phone.config, phone.presence.connected);
  const session = new AuthSession(new AuthRepository(phone.accounts), phone.presence, analytics);
  const ready = new UserServicesSignal();
  session.users.subscribe(({ uid }) => {
    if (uid) registerUserServices(uid, phone);
    ready.set(uid);
  });
  return new AppLoading({
    session,
    ready,
    ownPlayer: () => service(OwnPlayer),
    players: () => service(Players),
    creation: () => service(PlayerCreation),
    analytics,
    messages: phone.messages,
    isForceUpdateRequired: async () => isVersionBelow('1.0.0', await config.minAppVersion()),
    takeInvitation: () => undefined,
    hasPractised: () => false,
    isAccountPageOpen: () => false,
    openOutcome: async () => {},
    showLoadingScreen: () => {},
  });
}

test('a guest waits for the backend four times until the practice game, and once when coming back', async () => {
  const storage = memoryStorage();
  class CountedLine extends TripCounter {
    constructor(url: string) {
      super(url);
      line = this;
    }
  }
  const open = () => {
    const url = `${server.url}${basePath}`;
    const phone = connectLocalBackend({ url, storage, WebSocket: CountedLine });
    const loading = startLoading(phone);
    const close = () => {
      for (const level of ['warn', 'error'] as const) vi.spyOn(console, level).mockImplementation(() => {});
      closePlayerScope();
      loading.close();
      phone.close();
    };
    return { accounts: phone.accounts, loading, close };
  };
  const first = open();
  // The first page does this while the player looks at it.
  void loadNameLists();
  void first.accounts.signInAnonymously();
  expect(await line!.countUntil(() => first.loading.latest.stage === 'ftue')).toBe(4);
  const { uid } = first.accounts.currentUser;
  first.close();
  server.services.commits.run((documents) => documents.update(['users', uid], [[['level'], 1]]));
  const second = open();
  expect(await line!.countUntil(() => second.loading.latest.stage === 'home')).toBe(1);
  second.close();
  line = undefined;
});
