import type { GameModel } from '../data/games/GameModel';
import { fetchGameDrawing, loadMyDrawing, loadOpponentGuessRecord } from '../data/games/turnDrawings';
import type { GoOnContext } from '../rounds/RoundDelegate';
import { openDrawing } from '../services/games/gameNavigation';
import { goHome, HomeTab } from '../services/home/homeNavigation';
import { appNavigator } from '../ui/navigation/Navigator';

/** A quicker load needs no sign: the page would only flicker. */
const spinnerDelay = 400;

/** Opens what the game needs next from the player, in place of the page on top; home when it is the opponent's turn. */
export async function openNextTurn(game: GameModel, context: GoOnContext): Promise<void> {
  const timer = setTimeout(() => context.showLoading(), spinnerDelay);
  try {
    await open(game, context);
  } catch (error) {
    console.error(`The next turn of game ${game.id} cannot be loaded`, error);
    // That screen tries again, says what is wrong and offers a way on.
    if (context.isWanted()) void appNavigator.replace('/loadGame', [game]);
  } finally {
    clearTimeout(timer);
  }
}

async function open(game: GameModel, context: GoOnContext): Promise<void> {
  if (game.closedBecause) {
    void appNavigator.replace('/loadGame', [game]);
    return;
  }
  switch (game.myCanvasState) {
    case 'playback': {
      const [drawing, record] = await Promise.all([loadMyDrawing(game), loadOpponentGuessRecord(game)]);
      if (!record.ok) throw new Error(record.message);
      if (context.isWanted()) void appNavigator.replace('/playback', [game, drawing, record.value]);
      return;
    }
    case 'guess': {
      const drawing = await fetchGameDrawing(game);
      if (context.isWanted()) void appNavigator.replace('/guess', [game, drawing]);
      return;
    }
    case 'draw':
      return openDrawing(game, false, false);
    default:
      goHome(HomeTab.games, true);
  }
}
