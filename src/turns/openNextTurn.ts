import { filter, firstValueFrom } from 'rxjs';
import type { GameModel } from '../data/games/GameModel';
import { loadTurn, openTurn } from '../games/loadTurn';
import type { GoOnContext } from '../rounds/RoundDelegate';
import { goHomeFromGame } from '../services/home/homeNavigation';
import { appNavigator } from '../ui/navigation/Navigator';

/** Milliseconds. A spinner that shows for less than this only flickers. */
const spinnerDelay = 400;

/** Opens the player's next turn in this game in place of the current page, or home if it is the opponent's turn. */
export async function openNextTurn(game: GameModel, round: GoOnContext): Promise<void> {
  const { top: page, stack } = appNavigator;
  const isOnTop = () => appNavigator.top === page;
  // A banner may open another page above this one, which must not be replaced.
  const isWanted = () => round.isWanted() && isOnTop();
  const timer = setTimeout(() => round.showLoading(), spinnerDelay);
  try {
    const turn = game.closedBecause ? undefined : await loadTurn(game);
    if (turn && turn.type !== 'replayLost' && isWanted()) {
      if (turn.type === 'wait') goHomeFromGame();
      else openTurn(turn);
    }
  } catch (error) {
    console.error(`The next turn of game ${game.id} cannot be loaded`, error);
  }
  clearTimeout(timer);
  // If no turn could be opened, or when the player comes back from the banner's page, this page is still there. The
  // loading page tries again, says what is wrong and has a way to leave.
  await firstValueFrom(stack.pipe(filter((pages) => isOnTop() || !pages.includes(page!))));
  if (isWanted()) void appNavigator.replace('/loadGame', [game]);
}
