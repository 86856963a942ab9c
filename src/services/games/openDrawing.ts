import type { GameModel } from '../../data/games/GameModel';
import { appNavigator } from '../../ui/navigation/Navigator';
import { unsentWord } from '../turns/unsentDrawing';

/** Replaces the top page with the drawing that was begun, or with the choice of words for a new one. */
export function openDrawing(game: GameModel, isRandomMatch: boolean, isNewGame: boolean): void {
  const word = unsentWord(game.opponentId);
  void (word
    ? appNavigator.replace('/draw', [game, word, isRandomMatch, isNewGame])
    : appNavigator.replace('/wordSelection', [game, isRandomMatch, isNewGame]));
}
