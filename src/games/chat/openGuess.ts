import { guessFromChat } from '../../chat/guessFromChat';
import type { GameModel } from '../../data/games/GameModel';
import { fetchGameDrawing } from '../../data/games/turnDrawings';
import { replaceAboveHome } from '../../services/home/homeNavigation';
import { appNavigator } from '../../ui/navigation/Navigator';

/** Opens a drawing from the chat to guess it. */
export const openGuess = (game: GameModel, drawingKey: string): void | Promise<void> =>
  guessFromChat(game.opponentId, async () => {
    const isHere = appNavigator.noteTop();
    const drawing = await fetchGameDrawing(game);
    if (drawing.id === drawingKey && isHere()) replaceAboveHome('/guess', [game, drawing]);
  });
