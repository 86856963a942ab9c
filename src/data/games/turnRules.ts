import type { Timestamp } from '../../backend/Timestamp';
import type { CanvasData, CanvasState } from '../../records/CanvasData';
import { eitherTurn, type GameData } from '../../records/GameData';
import { streakAfter } from './streakRules';

/**
 * Whose move it is and what a move changes. A drawing goes out (`sentDrawing`), the other player guesses it
 * (`finishedGuess`), its artist watches the guess (`watchedPlayback`), and so on for ever. Screens, transactions
 * and the backend all ask here. A move answers undefined when the game does not stand where it needs to.
 */

type Game = GameData | undefined;

/** "" when there is none. */
export function opponentIdOf(game: Game, playerId: string): string {
  return game?.players.find((id) => id !== playerId) ?? '';
}

export function isTurnOf(game: Game, playerId: string): boolean {
  return game !== undefined && (game.turn === playerId || game.turn === eitherTurn);
}

/** The screen that the player must see next. */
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

/** The drawing that the player has to guess. */
export function drawingToGuess(game: Game, playerId: string): string | undefined {
  return game?.canvasData[opponentIdOf(game, playerId)]?.currentDrawingKey;
}

/** The player hands over a drawing. */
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
 * The player has guessed the opponent's drawing, or given up. The opponent may have finished a guess meanwhile,
 * so a playback that waits for the player is no obstacle here.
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

/** The player has watched how the opponent guessed. */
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
