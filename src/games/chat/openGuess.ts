import type { GameModel } from '../../data/games/GameModel';
import { fetchGameDrawing } from '../../data/games/turnDrawings';
import { replaceAboveHome } from '../../services/home/homeNavigation';
import { enterTurn } from '../../services/turns/unfinishedTurn';
import { showWaiting } from '../../ui/loading/showWaiting';
import { showToast } from '../../ui/overlays/toasts';

/** Opens a drawing from the chat to guess it. */
export function openGuess(game: GameModel, drawingKey: string): void | Promise<void> {
  return enterTurn(game.opponentId, () => loadGuess(game, drawingKey));
}

async function loadGuess(game: GameModel, drawingKey: string): Promise<void> {
  const waiting = showWaiting();
  try {
    const drawing = await fetchGameDrawing(game);
    if (drawing.id === drawingKey) replaceAboveHome('/guess', [game, drawing]);
  } catch (error) {
    console.error(`Drawing ${drawingKey} cannot be opened`, error);
    showToast('The drawing could not be loaded. Please try again.');
  } finally {
    waiting.close();
  }
}
