import { EMPTY, filter, firstValueFrom } from 'rxjs';
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { storeDrawing } from '../../server/testing/finishedDrawing';
import { startTestServer, type TestServer } from '../../server/testing/testServer';
import type { Backend } from '../backend/Backend';
import type { GameModel } from '../data/games/GameModel';
import { GamesRepository } from '../data/games/GamesRepository';
import { LiveGames } from '../data/games/LiveGames';
import { createGuessRecordRepository } from '../guessing/createGuessRecordRepository';
import type { Boost } from '../records/boosts';
import type { GameDrawing } from '../records/DrawingData';
import type { GuessCommand } from '../records/GuessCommand';
import { emptyPlayerRecord } from '../records/PlayerRecord';
import { noPowerups } from '../records/PowerupCounts';
import { AppAnalytics } from '../registry/contracts/AppAnalytics';
import { ChatService } from '../registry/contracts/ChatService';
import { FtueProgressService } from '../registry/contracts/FtueProgressService';
import { GamesService } from '../registry/contracts/GamesService';
import { InventoryService } from '../registry/contracts/InventoryService';
import { LevelProgressionService } from '../registry/contracts/LevelProgressionService';
import { OwnPlayer } from '../registry/contracts/OwnPlayer';
import { WordService } from '../registry/contracts/WordService';
import { openPlayerScope } from '../registry/services';
import { delayMilliseconds } from '../state/waits';
import { appNavigator } from '../ui/navigation/Navigator';
import { GameGuess } from './guess/GameGuess';
import { PlaybackBloc } from './playback/PlaybackBloc';
import { watchedStreak } from './results/streakChange';

interface Player {
  readonly id: string;
  readonly backend: Backend;
  readonly games: LiveGames;
  /** Earned and spent items, in order. */
  readonly purse: string[];
  readonly powerups: Record<Boost, number>;
}

let server: TestServer;
let ada: Player;
let bo: Player;

async function newPlayer(): Promise<Player> {
  const backend = await server.connect();
  const { uid: id } = await backend.accounts.signInAnonymously();
  const repository = new GamesRepository(backend.documents, id);
  const games = new LiveGames({ playerId: id, repository, watchPlayer: () => EMPTY });
  return { id, backend, games, purse: [], powerups: { ...noPowerups, hint: 1 } };
}

/** Makes this player's services the current ones. */
function playAs({ id, games, purse, powerups }: Player): void {
  const scope = openPlayerScope();
  const deaf = new Proxy({}, { get: () => () => undefined });
  const pay = (what: string) => {
    purse.push(what);
    return 'success';
  };
  const services = [
    [AppAnalytics, deaf],
    [ChatService, deaf],
    [WordService, deaf],
    [GamesService, games],
    [OwnPlayer, { playerId: id, currentPlayer: emptyPlayerRecord }],
    [FtueProgressService, { doneSteps: [] }],
    [LevelProgressionService, { addActionXpIn: (_: unknown, action: string) => void purse.push(action) }],
    [
      InventoryService,
      {
        inventory: { coins: 50, powerups },
        earnCoinsIn: (_: unknown, amount: number) => pay(`+${amount}`) === 'success',
        logCoinTransaction: () => {},
        spendCoins: () => 'insufficientBalance',
        spendBoost: (boost: Boost) => {
          powerups[boost] -= 1;
          return pay(`a ${boost}`);
        },
      },
    ],
  ] as const;
  for (const [key, value] of services) scope.register(key as typeof AppAnalytics, value as AppAnalytics);
}

async function send(
  from: Player,
  to: Player,
  word: string,
): Promise<{ game: GameModel; drawing: GameDrawing }> {
  const game = from.games.newGameModel(to.id, 'friends');
  const drawing = storeDrawing(server, from.id, { gameId: game.id, word: { word, coinReward: 4 } });
  expect(await from.games.sendDrawingTurn(game, drawing.id)).toBe('stored');
  const list = await firstValueFrom(
    to.games.gameList.pipe(filter((games) => games.some(({ id }) => id === game.id))),
  );
  return { game: list.find(({ id }) => id === game.id)!, drawing };
}

function place(bloc: GameGuess['round'], letters: string): void {
  for (const letter of letters) {
    const index = bloc.stage.board.pool.findIndex((tile) => tile?.letter === letter);
    bloc.add({ type: 'GuessPlaceLetterEvent', index });
  }
}

const reaches = (bloc: GameGuess['round'] | PlaybackBloc, type: GameGuess['round']['state']['type']) =>
  vi.waitFor(() => expect(bloc.state.type).toBe(type));

async function openPlayback(
  gameId: string,
  drawing: GameDrawing,
  cut = (commands: GuessCommand[]) => commands,
): Promise<PlaybackBloc> {
  const game = (await ada.games.cachedGame(gameId))!;
  await vi.waitFor(() => expect(game.myCanvasState).toBe('playback'));
  const found = await createGuessRecordRepository(ada.backend.documents).fetchGuessRecord(drawing.id, bo.id);
  if (!found.ok) throw new Error(found.message);
  return new PlaybackBloc(game, drawing, { ...found.value, commands: cut(found.value.commands) });
}

beforeAll(async () => {
  appNavigator.setTable((name) => ({ name, content: () => null, transition: 'none' }));
  vi.stubGlobal('requestAnimationFrame', (run: (now: number) => void) =>
    setTimeout(() => run(performance.now()), 16),
  );
  vi.stubGlobal('cancelAnimationFrame', clearTimeout);
  vi.stubGlobal('reportError', (error: unknown) => {
    throw error;
  });
  server = await startTestServer();
});
beforeEach(async () => {
  [ada, bo] = [await newPlayer(), await newPlayer()];
  void appNavigator.replaceAll('/events', []);
});
afterAll(async () => {
  await server.close();
});

test('a word is solved once, watched by its artist and paid to both', async () => {
  const { game, drawing } = await send(ada, bo, 'CAT');
  playAs(bo);
  const guess = new GameGuess(game, drawing).round;
  // The player can't pay for the second one.
  for (let hints = 0; hints < 2; hints++) guess.add({ type: 'GuessBoostEvent', boost: 'hint' });
  const shown = guess.stage.board.slots.map((tile) => tile?.letter);
  expect(shown.filter(Boolean)).toHaveLength(1);
  place(guess, [...'CAT'].filter((letter) => !shown.includes(letter)).join(''));
  expect(guess.canGiveUp).toBe(false);
  guess.add({ type: 'GuessGiveUpEvent' });
  await reaches(guess, 'win');
  expect(guess.state).toMatchObject({
    reward: { coins: { before: 50, won: 4 } },
    streak: { before: 0, after: 1 },
  });
  expect(bo.purse).toEqual(['a hint', '+4', 'guessEasy']);

  playAs(ada);
  const playback = await openPlayback(game.id, drawing);
  playback.add({ type: 'PlaybackFastForwardEvent' });
  // The shop may be opened before the player has started the playback.
  playback.add({ type: 'PlaybackPauseEvent' });
  playback.add({ type: 'PlaybackResumeEvent' });
  await delayMilliseconds(300);
  expect(playback.state.type).toBe('initial');
  playback.add({ type: 'PlaybackStartEvent' });
  await reaches(playback, 'win');
  expect(playback.stage.board.slots.map((tile) => tile?.letter).join('')).toBe('CAT');
  playback.add({ type: 'PlaybackSkipEvent' });
  expect(ada.purse).toEqual(['+4']);
  expect(playback.game.game).toMatchObject({ streak: 1, turn: bo.id });
  // In a random match the artist may have guessed meanwhile as well.
  expect(watchedStreak(playback.record, 2)).toEqual({ before: 0, after: 2 });
});

test('a bullseye is paid for when it reveals a letter, not before', async () => {
  const { game, drawing } = await send(ada, bo, 'CAT');
  playAs(bo);
  const aim = (round: GameGuess['round']) => round.add({ type: 'GuessBoostEvent', boost: 'bullseye' });
  const guess = () => new GameGuess(game, drawing).round;
  const poor = guess();
  aim(poor);
  expect([poor.state.type, appNavigator.names.at(-1)]).toEqual(['start', '/shop']);

  bo.powerups.bullseye = 1;
  const left = guess();
  aim(left);
  expect(left.state.type).toBe('chooseSlot');
  left.add({ type: 'GuessBoostSlotEvent', slot: undefined });
  expect(left.state.type).toBe('start');
  left.close();
  expect(bo.purse).toEqual([]);

  const [round, other] = [guess(), guess()];
  for (const each of [round, other]) aim(each);
  for (const slot of [1, 1, 2]) round.add({ type: 'GuessBoostSlotEvent', slot });
  expect(round.stage.board.slots.map((tile) => tile?.letter)).toEqual([undefined, 'A', undefined]);
  // The player's only bullseye has been used in another tab in the meantime.
  other.add({ type: 'GuessBoostSlotEvent', slot: 0 });
  expect(other.stage.board.slots.some(Boolean)).toBe(false);
  expect([other.state.type, bo.purse]).toEqual(['start', ['a bullseye']]);
});

test('a guess continues after a restart, and its playback shows it as a whole', async () => {
  const { game, drawing } = await send(ada, bo, 'RABBIT');
  playAs(bo);
  const begun = new GameGuess(game, drawing);
  begun.begin();
  begun.round.add({ type: 'GuessBoostEvent', boost: 'hint' });
  begun.round.add({ type: 'GuessPlaceLetterEvent', index: begun.round.stage.board.pool.findIndex(Boolean) });
  begun.round.add({ type: 'GuessShuffleEvent' });
  const { board } = begun.round.stage;
  begun.close();

  const again = new GameGuess(game, drawing);
  again.begin();
  const { round } = again;
  expect(round.stage.board).toEqual(board);
  round.add({ type: 'GuessRecallAllEvent' });
  const { slots } = round.stage.board;
  place(round, [...'RABBIT'].filter((_, slot) => !slots[slot]).join(''));
  await reaches(round, 'win');
  expect(bo.purse.filter((entry) => entry === 'a hint')).toHaveLength(1);

  playAs(ada);
  const found = await createGuessRecordRepository(ada.backend.documents).fetchGuessRecord(drawing.id, bo.id);
  const moves = found.ok ? found.value.commands.map(({ type }) => type) : [];
  expect(moves.slice(0, 5)).toEqual(['start', 'useBulbV2', 'guessLetter', 'shuffleV2', 'recall']);
  expect(moves.filter((type) => type === 'start')).toHaveLength(1);
  const playback = await openPlayback(game.id, drawing);
  playback.add({ type: 'PlaybackFastForwardEvent' });
  playback.add({ type: 'PlaybackStartEvent' });
  await reaches(playback, 'win');
});

test('a turn that could not be stored shows no result and can be saved again', async () => {
  const { game, drawing } = await send(ada, bo, 'CAT');
  playAs(bo);
  const save = vi.spyOn(bo.games, 'saveGuessTurn').mockResolvedValueOnce('failed');
  const guess = new GameGuess(game, drawing).round;
  guess.add({ type: 'GuessGiveUpEvent' });
  place(guess, 'CAT');
  await reaches(guess, 'saveFailed');
  expect(game.myCanvasState).toBe('guess');
  for (let taps = 0; taps < 2; taps++) guess.add({ type: 'SaveAgainEvent' });
  await reaches(guess, 'giveUp');
  expect(save).toHaveBeenCalledTimes(3);
  expect(bo.purse).toEqual([]);

  playAs(ada);
  const playback = await openPlayback(game.id, drawing, (commands) => commands.slice(0, 1));
  // An incomplete log ends the playback, too.
  playback.add({ type: 'PlaybackStartEvent' });
  await reaches(playback, 'giveUp');
  expect(ada.purse).toEqual([]);
});
