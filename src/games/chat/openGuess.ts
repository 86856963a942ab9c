import { guessFromChat } from '../../chat/guessFromChat';
import type { GameModel } from '../../data/games/GameModel';
import { fetchGameDrawing } from '../../data/games/turnDrawings';
import { replaceAboveHome } from '../../services/home/homeNavigation';

/** Opens a drawing from the chat to guess it. */
export const openGuess = (game: GameModel, drawingKey: string): void | Promise<void> =>
  guessFromChat(game.opponentId, async () => {
    const drawing = await fetchGameDrawing(game);
    if (drawing.id === drawingKey) replaceAboveHome('/guess', [game, drawing]);
  });
