import type { GameModel } from '../data/games/GameModel';

/** The opponent has guessed, and the player can watch how. */
export const isWatchable = (game: GameModel): boolean => game.myCanvasState === 'playback';

export const waitsForPlayer = (game: GameModel): boolean => game.isMyTurn || isWatchable(game);
