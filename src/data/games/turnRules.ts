import type { Timestamp } from '../../backend/Timestamp';
import type { CanvasData, CanvasState } from '../../records/CanvasData';
import { eitherTurn, type GameData } from '../../records/GameData';
import { streakAfter } from './streakRules';

/**
 * Rules of a two-player game: whose move it is and what a move changes. One player sends a drawing (`sentDrawing`),
 * the other one guesses it (`finishedGuess`), the artist watches the guess (`watchedPlayback`), and so on. Shared by
 * screens, transactions and the backend. The functions for moves return undefined if the move isn't possible.
 */

type Game = GameData | undefined;

/** Returns "" if there is no opponent. */
export function opponentIdOf(game: Game, playerId: string): string {
  return game?.players.find((id) => id !== playerId) ?? '';
}

export function isTurnOf(game: Game, playerId: string): boolean {
  return game !== undefined && (game.turn === playerId || game.turn === eitherTurn);
}

/** Returns the next screen for the player. */
export function canvasStateOf(game: Game, playerId: string): CanvasState {
  if (!game) return 'unknown';
  const mine = game.canvasData[playerId]?.state;
  const theirs = game.canvasData[opponentIdOf(game, playerId)]?.state;
  if (mine === 'playback') return 'playback';
  if (isTurnOf(game, playerId)) {
    if (theirs === 'guess') return 'guess';
    if (mine === 'draw') return 'draw';
  }
  return 'wait';
}

/** Returns the id of the drawing that the player has to guess. */
export function drawingToGuess(game: Game, playerId: string): string | undefined {
  return game?.canvasData[opponentIdOf(game, playerId)]?.currentDrawingKey;
}

/**
 * Returns false if the game no longer waits for this drawing, for example because the player has sent another one from a
 * second phone. A drawing that has arrived is still wanted.
 */
export const isDrawingWanted = (game: Game, playerId: string, drawingId: string): boolean =>
  !game ||
  canvasStateOf(game, playerId) === 'draw' ||
  game.canvasData[playerId]?.currentDrawingKey === drawingId;

/** Returns false if the player has finished this guess on another phone. */
export const isGuessWanted = (game: Game, playerId: string, drawingId: string): boolean =>
  game?.canvasData[opponentIdOf(game, playerId)]?.state === 'guess' &&
  drawingToGuess(game, playerId) === drawingId;

/** Returns the game after the player has sent a drawing. */
export function sentDrawing(game: GameData, playerId: string, drawingKey: string, now: Timestamp): Game {
  if (!isPlayable(game, playerId) || canvasStateOf(game, playerId) !== 'draw') return undefined;
  return {
    ...game,
    canvasData: withCanvas(game, playerId, { state: 'guess', currentDrawingKey: drawingKey, updatedAt: now }),
    turn: opponentIdOf(game, playerId),
    updatedAt: now,
  };
}

/**
 * Returns the game after the player has guessed the opponent's drawing or given up. Possible even if a playback waits
 * for the player: the opponent may have finished a guess at the same time.
 */
export function finishedGuess(game: GameData, playerId: string, guessed: boolean, now: Timestamp): Game {
  const opponentId = opponentIdOf(game, playerId);
  if (!isPlayable(game, playerId) || !isTurnOf(game, playerId)) return undefined;
  if (game.canvasData[opponentId]?.state !== 'guess') return undefined;
  const mine = game.canvasData[playerId]?.state;
  const streak = streakAfter(game.streak, guessed);
  const canvasData = withCanvas(game, opponentId, { state: 'playback', updatedAt: now });
  return {
    ...game,
    canvasData:
      mine === 'wait'
        ? withCanvas({ ...game, canvasData }, playerId, { state: 'draw', updatedAt: now })
        : canvasData,
    turn: mine === 'guess' ? opponentId : playerId,
    streak,
    maxStreak: Math.max(streak, game.maxStreak),
    updatedAt: now,
  };
}

/** Returns the game after the player has watched the opponent's guess. */
export function watchedPlayback(game: GameData, playerId: string, now: Timestamp): Game {
  if (!isPlayable(game, playerId) || canvasStateOf(game, playerId) !== 'playback') return undefined;
  const drawsNext = game.canvasData[opponentIdOf(game, playerId)]?.state === 'wait';
  return {
    ...game,
    canvasData: withCanvas(game, playerId, { state: drawsNext ? 'draw' : 'wait', updatedAt: now }),
    turn: drawsNext ? playerId : game.turn,
    updatedAt: now,
  };
}

function isPlayable(game: GameData, playerId: string): boolean {
  return (
    game.status === 'active' &&
    game.canvasData[playerId] !== undefined &&
    game.canvasData[opponentIdOf(game, playerId)] !== undefined
  );
}

function withCanvas(game: GameData, playerId: string, change: Partial<CanvasData>): GameData['canvasData'] {
  const canvas = game.canvasData[playerId];
  return canvas ? { ...game.canvasData, [playerId]: { ...canvas, ...change } } : game.canvasData;
}
