import { EMPTY, filter, firstValueFrom } from 'rxjs';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { expectLog } from '../../server/testing/expectLog';
import { storeDrawing } from '../../server/testing/finishedDrawing';
import { startTestServer, type TestServer } from '../../server/testing/testServer';
import type { Backend } from '../backend/Backend';
import { BackendError } from '../backend/BackendError';
import { GamesRepository } from '../data/games/GamesRepository';
import { LiveGames } from '../data/games/LiveGames';
import { createGuessRecordRepository } from '../guessing/createGuessRecordRepository';
import { documentPath } from '../records/documentPath';
import { newGuessRecord } from '../records/GuessRecord';
import { emptyPlayerRecord, type PlayerRecord } from '../records/PlayerRecord';
import { newUserData } from '../records/UserData';
import { Backend as BackendKey } from '../registry/contracts/Backend';
import { GamesService } from '../registry/contracts/GamesService';
import { GuessRecordRepository } from '../registry/contracts/GuessRecordRepository';
import { Players } from '../registry/contracts/Players';
import { WordService } from '../registry/contracts/WordService';
import { openPlayerScope } from '../registry/services';
import { CreateGameBloc, type GameOpeningState, LoadGameBloc } from './GameOpeningBloc';

// Skips the time for which the versus screen shows.
vi.mock('../state/waits', async (waits) => ({
  ...(await waits<object>()),
  delayMilliseconds: async () => {},
}));

interface Phone {
  readonly player: PlayerRecord;
  readonly backend: Backend;
  readonly games: LiveGames;
}

let server: TestServer;
let ada: Phone;
let bo: Phone;

async function signIn(): Promise<Phone> {
  const backend = await server.connect();
  const { uid } = await backend.accounts.signInAnonymously();
  const repository = new GamesRepository(backend.documents, uid);
  const games = new LiveGames({ playerId: uid, repository, watchPlayer: () => EMPTY });
  return { player: { ...emptyPlayerRecord, user: newUserData('', uid, uid, '') }, backend, games };
}

/** Without `close`, so that the next scope can use these services again. */
const lent = <Service extends object>(owned: Service): Service =>
  Object.assign(Object.create(owned), { close: () => {} });

/** Makes this player's services the current ones. */
function playAs({ backend, games }: Phone): void {
  const scope = openPlayerScope();
  scope.register(BackendKey, lent(backend));
  scope.register(GamesService, lent(games));
  scope.register(GuessRecordRepository, createGuessRecordRepository(backend.documents));
  scope.register(Players, { cachedPlayer: () => emptyPlayerRecord } as unknown as Players);
  scope.register(WordService, { loaded: async () => {} } as unknown as WordService);
}

const opened = (bloc: LoadGameBloc | CreateGameBloc): Promise<GameOpeningState> =>
  firstValueFrom(bloc.changes.pipe(filter(({ type }) => type !== 'loading')));

beforeAll(async () => {
  server = await startTestServer();
  [ada, bo] = [await signIn(), await signIn()];
});
afterAll(async () => {
  for (const { games } of [ada, bo]) games.close();
  await server.close();
});

test('a game opens at its next turn, and a missing replay can be skipped', async () => {
  playAs(ada);
  const first = await opened(new CreateGameBloc(bo.player, 'friends'));
  expect(first).toMatchObject({ type: 'draw', isNewGame: true });
  if (first.type !== 'draw') return;
  const { game } = first;

  const drawing = storeDrawing(server, ada.player.user.id, { gameId: game.id });
  expect(await ada.games.sendDrawingTurn(game, drawing.id)).toBe('stored');
  expect(await opened(new CreateGameBloc(bo.player, 'manual'))).toEqual({ type: 'wait', game });

  playAs(bo);
  const theirs = await bo.games.cachedGame(game.id);
  expect(await opened(new LoadGameBloc(theirs!))).toMatchObject({
    type: 'guess',
    drawing: { id: drawing.id },
  });
  const record = newGuessRecord({ dkey: drawing.id, word: 'CAT', pid: '', gid: game.id, cid: '' });
  record.result = { guessed: true, previousStreak: 0, guessTime: 0 };
  expect(await bo.games.saveGuessTurn(theirs!, record)).toBe('stored');
  server.services.commits.run((documents) =>
    documents.delete(documentPath('drawings_v3/guess_records', drawing.id, bo.player.user.id)),
  );

  playAs(ada);
  await firstValueFrom(game.changes.pipe(filter(() => game.myCanvasState === 'playback')));
  const { documents } = ada.backend;
  const get = documents.get.bind(documents);
  const read = vi.spyOn(documents, 'get');
  expectLog('error', 'LoadGameBloc failed');
  for (const [lost, code] of [
    ['drawings_v3', 'unavailable'],
    ['guess_records', 'unavailable'],
    ['drawings_v3', 'deadline-exceeded'],
    ['guess_records', 'deadline-exceeded'],
  ] as const) {
    read.mockImplementation((path, ...more) =>
      String(path).includes(lost) ? Promise.reject(new BackendError(code, 'No line')) : get(path, ...more),
    );
    expect(await opened(new LoadGameBloc(game)), lost).toEqual({ type: 'failed' });
  }
  read.mockRestore();
  const replay = new LoadGameBloc(game);
  expect(await opened(replay)).toMatchObject({ type: 'replayLost' });
  replay.add({ type: 'SkipReplayEvent' });
  expect(await opened(replay)).toEqual({ type: 'wait', game });

  playAs(bo);
  await firstValueFrom(theirs!.changes.pipe(filter(() => theirs!.myCanvasState === 'draw')));
  const next = storeDrawing(server, bo.player.user.id, { gameId: game.id });
  const sent = theirs!.noteMove(bo.games.sendDrawingTurn(theirs!, next.id));
  expect(await opened(new LoadGameBloc(theirs!)), 'its move is on the way').toMatchObject({ type: 'wait' });
  expect(await sent).toBe('stored');

  vi.useFakeTimers();
  void theirs!.noteMove(new Promise(() => {}));
  const slow = opened(new LoadGameBloc(theirs!));
  await vi.runAllTimersAsync();
  expect(await slow).toMatchObject({ type: 'closed', reason: expect.stringContaining('arrived yet') });
  vi.useRealTimers();
});

test('a game that cannot be opened says why', async () => {
  playAs(ada);
  expect(await opened(new CreateGameBloc(emptyPlayerRecord, 'friends'))).toMatchObject({ type: 'closed' });
  const game = ada.games.findGame(bo.player.user.id)!;
  await bo.backend.documents.update(['games_v1', game.id], [[['status'], 'blocked']]);
  expect(await opened(new CreateGameBloc(bo.player, 'friends'))).toMatchObject({
    type: 'closed',
    reason: "You can't play with this player.",
  });
});
