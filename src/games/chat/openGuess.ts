import type { GameModel } from '../../data/games/GameModel';
import { fetchGameDrawing } from '../../data/games/turnDrawings';
import { showWaiting } from '../../ui/loading/showWaiting';
import { appNavigator } from '../../ui/navigation/Navigator';
import { showToast } from '../../ui/overlays/toasts';

/** From the chat to the drawing that waits; to the guess that has begun already, if there is one. */
export async function openGuess(game: GameModel, drawingKey: string): Promise<void> {
  if (appNavigator.names.includes('/guess')) return appNavigator.popUntil(({ name }) => name === '/guess');
  const waiting = showWaiting();
  try {
    const drawing = await fetchGameDrawing(game);
    if (drawing.id === drawingKey) void appNavigator.replace('/guess', [game, drawing]);
  } catch (error) {
    console.error(`Drawing ${drawingKey} cannot be opened`, error);
    showToast('The drawing could not be loaded. Please try again.');
  } finally {
    waiting.close();
  }
}
