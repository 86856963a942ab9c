import type { GameModel } from '../../data/games/GameModel';

/** True if the opponent has guessed and the player can watch the playback. */
export const isWatchable = (game: GameModel): boolean => game.myCanvasState === 'playback';

export const waitsForPlayer = (game: GameModel): boolean => game.isMyTurn || isWatchable(game);
