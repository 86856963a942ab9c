import { firstValueFrom } from 'rxjs';
import { BackendError, type BackendErrorCode } from '../backend/BackendError';
import { fetchDrawingById } from '../data/drawings/fetchDrawingById';
import { uploadDrawing } from '../data/drawings/uploadDrawing';
import { GameModel } from '../data/games/GameModel';
import { isMoveSaved, type TurnOutcome } from '../data/games/TurnOutcome';
import { actionOf } from '../data/progression/actionOf';
import { publishPicture } from '../drawing/publishPicture';
import { settleGroupDrawing } from '../drawScreen/settleGroupDrawing';
import { settleGroupGuess } from '../guessing/settleGroupGuess';
import {
  type GameDrawing,
  readEventDrawingMap,
  readGameDrawingMap,
  readGroupDrawingMap,
} from '../records/DrawingData';
import { documentPath } from '../records/documentPath';
import { Backend } from '../registry/contracts/Backend';
import { FeatureLoader } from '../registry/contracts/FeatureLoader';
import { GamesService } from '../registry/contracts/GamesService';
import { GroupPlayService } from '../registry/contracts/GroupPlayService';
import { InventoryService } from '../registry/contracts/InventoryService';
import { LevelProgressionService, type ProgressResult } from '../registry/contracts/LevelProgressionService';
import { OwnPlayer } from '../registry/contracts/OwnPlayer';
import { Players } from '../registry/contracts/Players';
import { hasService, service } from '../registry/services';
import { takeTabLock } from '../state/tabLocks';
import { showToast } from '../ui/overlays/toasts';
import { deliverDrawing, settleDrawing } from './draw/sendDrawing';
import { FinishedGuess } from './guess/FinishedGuess';
import { pendingMoveKeys } from './pendingMoveKeys';
import { type PendingMove, readPendingMove, removePendingMove } from './pendingMoves';

type MoveOf<Type extends PendingMove['type']> = Extract<PendingMove, { type: Type }>;

/** The outcome of a saved move, and the function that pays for it if it was stored. */
interface Finished {
  readonly outcome: TurnOutcome;
  readonly settle?: () => unknown;
}
const movedOn: Finished = { outcome: 'movedOn' };
/** Errors that the move itself causes, so that it fails each time. */
const hopeless: ReadonlySet<BackendErrorCode> = new Set(['not-found', 'invalid-argument']);

let running: Promise<void> | undefined;

/** False once the player has signed out, whose moves stay saved until the next sign-in. */
const isSignedIn = (player: OwnPlayer) => hasService(OwnPlayer) && service(OwnPlayer) === player;

/** Sends the moves that were saved on the phone but not stored, because the game or the screen was closed. */
export function finishPendingMoves(): Promise<void> {
  running ??= finishAll().finally(() => {
    running = undefined;
  });
  return running;
}

async function finishAll(): Promise<void> {
  const player = service(OwnPlayer);
  await player.loadCurrentPlayer();
  await Promise.all([
    firstValueFrom(service(GamesService).gameList),
    firstValueFrom(service(InventoryService).states),
    firstValueFrom(service(LevelProgressionService).progress),
  ]);
  const tried = new Set<string>();
  while (isSignedIn(player)) {
    const key = pendingMoveKeys(player.playerId).find((kept) => !tried.has(kept));
    if (!key) return;
    tried.add(key);
    await finishMove(key, player);
  }
}

async function finishMove(key: string, player: OwnPlayer): Promise<void> {
  const release = await takeTabLock(key);
  try {
    const move = release && readPendingMove(key);
    if (!move) return;
    const { outcome, settle } = await makeMove(move);
    if (isMoveSaved(outcome) || !isSignedIn(player)) return;
    removePendingMove(key);
    if (outcome === 'stored') settle?.();
  } catch (error) {
    console.error('A move of the last run cannot be finished', error);
    // Without a connection, before an update or after an error in the backend, the move stays saved for the next time.
    const isBroken = !(error instanceof BackendError) || hopeless.has(error.code);
    if (isBroken && isSignedIn(player)) removePendingMove(key);
  } finally {
    release?.();
  }
}

const activeGame = (gameId: string) =>
  service(GamesService)
    .loadedGames()
    .find(({ id }) => id === gameId);

function makeMove(move: PendingMove): Finished | Promise<Finished> {
  switch (move.type) {
    case 'drawing':
      return makeDrawing(move);
    case 'groupDrawing':
      return endGroupDrawing(move);
    case 'guess':
      return makeGuess(move);
    case 'groupGuess':
      return makeGroupGuess(move);
    case 'playback':
      return payForPlayback(move);
  }
}

async function makeDrawing({
  drawingId,
  drawing: kept,
  game,
  isNewGame,
  matchId,
  facts,
}: MoveOf<'drawing'>): Promise<Finished> {
  const { playerId } = service(OwnPlayer);
  const players = service(Players);
  const model = game
    ? (activeGame(game.id) ?? (isNewGame && service(GamesService).restoreGame(game)))
    : new GameModel(playerId, undefined, (id) => players.playerStream(id));
  if (!model) return movedOn;
  const latest = model.game?.canvasData[playerId]?.currentDrawingKey;
  const isThere = latest === drawingId;
  // The player has drawn on another phone since. This drawing belongs to an earlier turn.
  if (game && !isThere && latest !== game.canvasData[playerId]?.currentDrawingKey) return movedOn;
  const drawing = kept
    ? readGameDrawingMap(kept)
    : ((await fetchDrawingById(service(Backend).documents, drawingId)) as GameDrawing);
  const turn = { game: model, word: drawing.meta.word, isRandomMatch: !game, isNewGame };
  return {
    outcome: isThere ? 'stored' : await model.noteMove(deliverDrawing(turn, drawing, matchId)),
    settle: () => {
      settleDrawing(turn, drawing, { ...facts, suggestedColors: new Set(facts.suggestedColors) });
      void publishPicture(drawing);
    },
  };
}

/** Until the drawing has arrived, its canvas isn't offered to the player again. */
async function endGroupDrawing(move: MoveOf<'groupDrawing'>): Promise<Finished> {
  await service(FeatureLoader).open('groups');
  const play = service(GroupPlayService);
  const slotId = String(move.drawing.sid);
  play.setSending(slotId, true);
  try {
    return await storeGroupDrawing(move);
  } finally {
    play.setSending(slotId, false);
  }
}

/** The backend decides whether the drawing is still in time for its canvas. */
async function storeGroupDrawing({
  drawingId,
  drawing: kept,
  place,
  facts,
}: MoveOf<'groupDrawing'>): Promise<Finished> {
  const { documents } = service(Backend);
  const path = documentPath('drawings_v3', drawingId);
  if (!(await documents.get(path)).data) await uploadDrawing(documents, drawingId, kept);
  const { data = kept } = await documents.get(path);
  void publishPicture(readEventDrawingMap(data));
  if (typeof data.sid !== 'string') {
    showToast('Too late for this canvas. Your drawing is saved on your profile.');
    return movedOn;
  }
  const drawing = readGroupDrawingMap(data);
  return {
    outcome: 'stored',
    settle: () =>
      settleGroupDrawing(place, drawing, { ...facts, suggestedColors: new Set(facts.suggestedColors) }),
  };
}

async function makeGuess(move: MoveOf<'guess'>): Promise<Finished> {
  const { gameId, word, record, isPaidWhenStored } = move;
  const game = activeGame(gameId);
  if (!game) return movedOn;
  const guess = new FinishedGuess(game, word, record);
  const settle = () => {
    if (guess.settle() || isPaidWhenStored || !record.result?.guessed) return;
    service(InventoryService).earnCoins(word.coinReward, 'guess');
    service(LevelProgressionService).addActionXp(actionOf('guess', word));
  };
  return { outcome: await guess.store(), settle };
}

/** If the turn hasn't ended, the player watches the playback again and is paid then. */
function payForPlayback({ gameId, drawingId, word }: MoveOf<'playback'>): Finished {
  const game = activeGame(gameId);
  const canvas = game?.game?.canvasData[game.playerId];
  const isOver = canvas?.currentDrawingKey === drawingId && canvas.state !== 'playback';
  if (!isOver || !word) return movedOn;
  return {
    outcome: 'stored',
    settle: () => service(InventoryService).earnCoins(word.coinReward, 'playback'),
  };
}

/** A repeated guess gets its first response again and counts once. */
async function makeGroupGuess({ drawing, guess }: MoveOf<'groupGuess'>): Promise<Finished> {
  await service(FeatureLoader).open('groups');
  let progress: ProgressResult | undefined;
  const answer = await service(GroupPlayService).submitGroupGuess(drawing, { isSolved: true }, (batch) => {
    progress = service(LevelProgressionService).addActionXpIn(batch, actionOf('guess', guess.word));
  });
  if (answer === 'removed') return movedOn;
  if (answer === 'failed') return { outcome: 'failed' };
  return {
    outcome: 'stored',
    settle: () => settleGroupGuess({ ...guess, attempts: answer.giveUps }, progress),
  };
}
