import { filter, firstValueFrom } from 'rxjs';
import type { GameModel } from '../data/games/GameModel';
import { fetchGameDrawing, loadMyDrawing, loadOpponentGuessRecord } from '../data/games/turnDrawings';
import type { GoOnContext } from '../rounds/RoundDelegate';
import { openDrawing } from '../services/games/openDrawing';
import { goHomeFromGame } from '../services/home/homeNavigation';
import { discardRepeatedDrawing } from '../services/turns/unsentDrawing';
import { appNavigator } from '../ui/navigation/Navigator';

/** Milliseconds. A spinner that shows for less than this only flickers. */
const spinnerDelay = 400;

/** Opens the player's next turn in this game in place of the current page, or home if it is the opponent's turn. */
export async function openNextTurn(game: GameModel, round: GoOnContext): Promise<void> {
  const { top: page, stack } = appNavigator;
  const isOnTop = () => appNavigator.top === page;
  // A banner may open another page above this one, which must not be replaced.
  const context = { ...round, isWanted: () => round.isWanted() && isOnTop() };
  const timer = setTimeout(() => context.showLoading(), spinnerDelay);
  try {
    await open(game, context);
  } catch (error) {
    console.error(`The next turn of game ${game.id} cannot be loaded`, error);
  }
  clearTimeout(timer);
  // After a failure, or when the player comes back from the banner's page, this page is still there. The loading page
  // tries again, shows the error and has a way to leave.
  await firstValueFrom(stack.pipe(filter((pages) => isOnTop() || !pages.includes(page!))));
  if (context.isWanted()) void appNavigator.replace('/loadGame', [game]);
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
      await discardRepeatedDrawing(game);
      if (context.isWanted()) openDrawing(game, false, false);
      return;
    default:
      goHomeFromGame();
  }
}
