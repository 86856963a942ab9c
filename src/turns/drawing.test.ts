import { EMPTY } from 'rxjs';
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { storeDrawing } from '../../server/testing/finishedDrawing';
import { startTestServer, type TestServer } from '../../server/testing/testServer';
import type { Backend } from '../backend/Backend';
import { GameChat } from '../data/chat/GameChat';
import { fetchDrawingById } from '../data/drawings/fetchDrawingById';
import { GameModel } from '../data/games/GameModel';
import { GamesRepository } from '../data/games/GamesRepository';
import { LiveGames } from '../data/games/LiveGames';
import { MatchQueue } from '../data/games/MatchQueue';
import { deleteGame } from '../games/askToDeleteGame';
import { newGameDrawing } from '../records/DrawingData';
import { inspirationAssetShape } from '../records/InspirationAsset';
import { emptyPlayerRecord } from '../records/PlayerRecord';
import { newWord, type Word } from '../records/Word';
import { AdService } from '../registry/contracts/AdService';
import { AppAnalytics } from '../registry/contracts/AppAnalytics';
import { Backend as BackendKey } from '../registry/contracts/Backend';
import { ChatService } from '../registry/contracts/ChatService';
import { FtueProgressService } from '../registry/contracts/FtueProgressService';
import { GamesService } from '../registry/contracts/GamesService';
import { InventoryService } from '../registry/contracts/InventoryService';
import { LevelProgressionService } from '../registry/contracts/LevelProgressionService';
import { MatchmakingService } from '../registry/contracts/MatchmakingService';
import { OwnPlayer } from '../registry/contracts/OwnPlayer';
import { StorageService } from '../registry/contracts/StorageService';
import { WordService } from '../registry/contracts/WordService';
import { openPlayerScope } from '../registry/services';
import { noAds } from '../services/ads/noAds';
import { discardRepeatedDrawing, findUnsentDrawing, unsentWord } from '../services/turns/unsentDrawing';
import { delayMilliseconds } from '../state/waits';
import { appNavigator } from '../ui/navigation/Navigator';
import { GameDraw } from './draw/GameDraw';
import { settleDrawing } from './draw/sendDrawing';
import { pendingMoveKeys } from './pendingMoveKeys';
import { readPendingMove } from './pendingMoves';
import { GameWords } from './words/GameWords';

type Round = GameDraw['round'];

// There is no canvas in this test environment.
vi.mock('../drawing/renderDrawingPng', () => ({ renderDrawingPng: async () => undefined }));

interface Player {
  readonly id: string;
  readonly backend: Backend;
  readonly games: LiveGames;
  readonly matches: MatchQueue;
}

const word = { ...newWord(), word: 'CAT' };
let server: TestServer;
let ada: Player;
let bo: Player;
/** Costs and rewards of the drawing, in order. */
let purse: unknown[];
let drawnWords: string[];

async function newPlayer(): Promise<Player> {
  const backend = await server.connect();
  const { uid: id } = await backend.accounts.signInAnonymously();
  const repository = new GamesRepository(backend.documents, id);
  const games = new LiveGames({ playerId: id, repository, watchPlayer: () => EMPTY });
  return { id, backend, games, matches: new MatchQueue(backend.documents, id) };
}

/** Makes this player's services the current ones. */
function playAs({ id, backend, games, matches }: Player): void {
  const scope = openPlayerScope();
  [purse, drawnWords] = [[], []];
  const deaf = new Proxy({}, { get: () => () => undefined });
  const services = [
    [BackendKey, backend],
    [AdService, noAds],
    [AppAnalytics, deaf],
    [StorageService, deaf],
    [WordService, { updateWordUsage: ({ word }: Word) => void drawnWords.push(word) }],
    [ChatService, new GameChat(backend.documents, id)],
    [GamesService, games],
    [MatchmakingService, matches],
    [OwnPlayer, { playerId: id, currentPlayer: emptyPlayerRecord }],
    [FtueProgressService, { shouldShowDrawTutorial: false }],
    [InventoryService, { consumeDrawingColors: (colors: number[]) => void purse.push(colors) }],
    [LevelProgressionService, { addActionXp: (action: string) => void purse.push(action) }],
  ] as const;
  for (const [key, value] of services) scope.register(key as typeof AppAnalytics, value as AppAnalytics);
}

function drawLine(bloc: Round): void {
  bloc.add({ type: 'PenDownEvent', position: { x: 10, y: 10 } });
  bloc.add({ type: 'PenMoveEvent', delta: { x: 4, y: 4 } });
  bloc.add({ type: 'PenUpEvent' });
}

const reaches = (bloc: Round, type: Round['state']['type']) =>
  vi.waitFor(() => expect(bloc.state.type).toBe(type));

beforeAll(async () => {
  server = await startTestServer();
});
beforeEach(async () => {
  [ada, bo] = [await newPlayer(), await newPlayer()];
  playAs(ada);
});
afterAll(() => server.close());

test('a drawing that could not be sent stays on the board, and is later sent and paid for once', async () => {
  const game = ada.games.newGameModel(bo.id, 'friends');
  const bloc = new GameDraw({ game, word, isRandomMatch: false, isNewGame: true }).round;
  bloc.controller.boardFor({ width: 390, height: 405 });
  bloc.add({ type: 'SendDrawingEvent' });
  expect(bloc.state.type).toBe('start');
  bloc.add({ type: 'PenColorEvent', color: 0xffff0000 });
  drawLine(bloc);
  vi.spyOn(ada.games, 'sendDrawingTurn').mockResolvedValueOnce('failed');
  bloc.add({ type: 'SendDrawingEvent' });
  await reaches(bloc, 'saveFailed');
  expect(purse).toEqual([]);
  expect(game.myCanvasState).toBe('draw');

  bloc.add({ type: 'KeepDrawingEvent' });
  drawLine(bloc);
  for (let taps = 0; taps < 2; taps++) bloc.add({ type: 'SendDrawingEvent' });
  await reaches(bloc, 'finish');
  expect(purse).toEqual([[0xffff0000], 'drawEasy']);
  await vi.waitFor(() => expect(bo.games.findGame(ada.id)?.myCanvasState).toBe('guess'));
  const key = game.game?.canvasData[ada.id]?.currentDrawingKey;
  const { commands } = await fetchDrawingById(bo.backend.documents, key!);
  expect(commands.filter(({ type }) => type === 'penDown')).toHaveLength(2);
  const chat = await bo.backend.documents.query({ collection: ['games_v1', game.id, 'chat'] });
  expect(chat.map(({ data }) => data?.m_dkey)).toEqual([key]);

  // A sent drawing can't be changed any more.
  drawLine(bloc);
  expect(bloc.controller.mainLayer.strokes).toHaveLength(2);
});

test.each(['outdated', 'failed'] as const)(
  'a drawing whose sending ends as %s is saved whole on the phone',
  async (outcome) => {
    const game = ada.games.newGameModel(bo.id, 'friends');
    const { round } = new GameDraw({ game, word, isRandomMatch: false, isNewGame: true });
    round.controller.boardFor({ width: 390, height: 405 });
    drawLine(round);
    vi.spyOn(ada.games, 'sendDrawingTurn').mockResolvedValueOnce(outcome);
    round.add({ type: 'SendDrawingEvent' });
    await reaches(round, 'saveFailed');
    const [move] = pendingMoveKeys(ada.id).map(readPendingMove);
    expect(move).toMatchObject({ type: 'drawing', drawing: { meta: { w: { word: 'CAT' } } } });
    round.add({ type: 'QuitDrawingEvent' });
  },
);

test('a drawing that is withdrawn before it was stored is never sent', async () => {
  const game = ada.games.newGameModel(bo.id, 'friends');
  const bloc = new GameDraw({ game, word, isRandomMatch: false, isNewGame: true }).round;
  bloc.controller.boardFor({ width: 390, height: 405 });
  drawLine(bloc);
  let finishStoring = (_: unknown) => {};
  vi.spyOn(ada.backend.documents, 'transaction').mockReturnValueOnce(
    new Promise((resolve) => {
      finishStoring = resolve;
    }),
  );
  vi.useFakeTimers();
  bloc.add({ type: 'SendDrawingEvent' });
  await vi.advanceTimersByTimeAsync(15_000);
  vi.useRealTimers();
  expect(bloc.state.type).toBe('saveFailed');
  bloc.add({ type: 'KeepDrawingEvent' });
  finishStoring(undefined);
  await delayMilliseconds(300);
  expect([bloc.state.type, game.myCanvasState, purse]).toEqual(['start', 'draw', []]);
  expect(bo.games.findGame(ada.id)).toBeUndefined();
});

test('a drawing that is sent again while it is still on its way is uploaded only once', async () => {
  const game = ada.games.newGameModel(bo.id, 'friends');
  const { round } = new GameDraw({ game, word, isRandomMatch: false, isNewGame: true });
  round.controller.boardFor({ width: 390, height: 405 });
  drawLine(round);
  const upload = vi.spyOn(ada.backend.documents, 'transaction').mockReturnValueOnce(new Promise(() => {}));
  vi.useFakeTimers();
  round.add({ type: 'SendDrawingEvent' });
  await vi.advanceTimersByTimeAsync(15_000);
  expect(round.state.type).toBe('saveFailed');
  round.add({ type: 'SendDrawingEvent' });
  await vi.advanceTimersByTimeAsync(1000);
  vi.useRealTimers();
  expect([round.state.type, upload.mock.calls.length]).toEqual(['saving', 1]);
  round.close();
});

test('an unsent drawing survives a restart until it is sent or discarded', async () => {
  const game = ada.games.newGameModel(bo.id, 'friends');
  const open = () => new GameDraw({ game, word, isRandomMatch: false, isNewGame: true }).round;
  const lines = (bloc: Round) => bloc.controller.mainLayer.strokes.length;
  const first = open();
  // The word may have been paid for.
  expect(unsentWord(bo.id)).toMatchObject(word);
  drawLine(first);
  expect(first.saveDraft()).toBe(true);

  // Home opens it, but not again and again if its page fails.
  appNavigator.setTable((name) => ({ name, content: () => null, transition: 'none' }));
  (await findUnsentDrawing())?.();
  expect([appNavigator.names, await findUnsentDrawing()]).toEqual([['/draw'], undefined]);
  first.draft!.hold(() => {})();
  await expect.poll(findUnsentDrawing).toBeDefined();

  const second = open();
  expect(lines(second)).toBe(1);
  second.controller.boardFor({ width: 390, height: 405 });
  drawLine(second);
  vi.spyOn(ada.games, 'sendDrawingTurn').mockResolvedValueOnce('failed');
  second.add({ type: 'SendDrawingEvent' });
  // From here on the saved move holds the drawing, and is sent after a restart.
  expect(unsentWord(bo.id)).toBeUndefined();
  await reaches(second, 'saveFailed');
  second.add({ type: 'KeepDrawingEvent' });

  const third = open();
  expect(lines(third)).toBe(2);
  vi.spyOn(ada.games, 'sendDrawingTurn').mockResolvedValueOnce('failed');
  third.controller.boardFor({ width: 390, height: 405 });
  third.add({ type: 'SendDrawingEvent' });
  await reaches(third, 'saveFailed');
  third.add({ type: 'QuitDrawingEvent' });
  third.saveDraft();
  expect([lines(open()), pendingMoveKeys(ada.id)]).toEqual([0, []]);

  // An unreadable draft must not make the game impossible to open.
  const { draft, controller } = first;
  draft!.save({ ...controller.save(), drawn: 'torn!' });
  vi.spyOn(console, 'error').mockImplementationOnce(() => {});
  expect(lines(open())).toBe(0);
});

test('a picture to trace, which may have been paid for, survives a restart at any moment', () => {
  const game = ada.games.newGameModel(bo.id, 'friends');
  const open = () => new GameDraw({ game, word, isRandomMatch: false, isNewGame: true }).round.controller;
  const picture = inspirationAssetShape.read({ id: 'cat' });
  const board = open();
  board.takenImages.push(picture);
  board.placeInspiration(picture, { markApplied: () => {} });
  expect(open().takenImages).toEqual([picture]);
});

test.each([
  ['CAT', undefined],
  ['DOG', 'CAT'],
])('after %s was sent from another phone, the begun drawing of CAT is %s', async (sentWord, kept) => {
  const game = ada.games.newGameModel(bo.id, 'friends');
  const { round } = new GameDraw({ game, word, isRandomMatch: false, isNewGame: true });
  drawLine(round);
  round.saveDraft();
  const sent = storeDrawing(server, ada.id, { gameId: game.id, word: { word: sentWord } });
  expect(await ada.games.sendDrawingTurn(game, sent.id)).toBe('stored');
  await discardRepeatedDrawing(game);
  expect(unsentWord(bo.id)?.word).toBe(kept);
});

test('a begun drawing ends with the game that its artist deletes', async () => {
  const game = ada.games.newGameModel(bo.id, 'friends');
  new GameDraw({ game, word, isRandomMatch: false, isNewGame: true }).close();
  expect(unsentWord(bo.id)).toBeDefined();
  vi.spyOn(ada.games, 'deleteGame').mockResolvedValueOnce(true);
  await deleteGame(game);
  expect(unsentWord(bo.id)).toBeUndefined();
});

test('a drawn word is in the history at once', () => {
  const game = ada.games.newGameModel(bo.id, 'friends');
  const facts = {
    drawingNumber: 1,
    usedColors: [],
    suggestedColors: new Set<number>(),
    inspirationUsed: false,
  };
  const turn = { game, word, isRandomMatch: true, isNewGame: true };
  settleDrawing(turn, newGameDrawing(game.id, '', ada.id, word), facts);
  expect(drawnWords).toEqual(['CAT']);
});

test('a drawing for a random match is matched with a waiting one', async () => {
  const waiting = storeDrawing(server, bo.id);
  await bo.matches.requestRandomMatch('request', waiting.id);

  const game = new GameModel(ada.id, undefined, () => EMPTY);
  const bloc = new GameDraw({ game, word, isRandomMatch: true, isNewGame: true }).round;
  bloc.controller.boardFor({ width: 390, height: 405 });
  drawLine(bloc);
  bloc.add({ type: 'SendDrawingEvent' });
  await reaches(bloc, 'searching');
  const { search } = bloc.state as Extract<Round['state'], { type: 'searching' }>;
  await vi.waitFor(() => expect(search.state.type).toBe('matchFound'));
  expect(search.state).toMatchObject({ drawing: { id: waiting.id }, game: { opponentId: bo.id } });
  await vi.waitFor(() => expect(bo.games.findGame(ada.id)?.myCanvasState).toBe('guess'));
});

test('the words offered for a new opponent stay the same after a restart', () => {
  const repository = new GamesRepository(ada.backend.documents, ada.id);
  const wordsAfterStart = (opponentId: string) => {
    const games = new LiveGames({ playerId: ada.id, repository, watchPlayer: () => EMPTY });
    return new GameWords(games.newGameModel(opponentId, 'friends'), false, true).id;
  };
  expect(wordsAfterStart(bo.id)).toBe(wordsAfterStart(bo.id));
  expect(wordsAfterStart(bo.id)).not.toBe(wordsAfterStart('eve'));
});
