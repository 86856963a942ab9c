import { useContext, useEffect } from 'react';
import type { GameModel } from '../../data/games/GameModel';
import { SentOverlay } from '../../drawScreen/SentOverlay';
import { goHome, HomeTab } from '../../services/home/homeNavigation';
import { delayed } from '../../state/waits';
import { appNavigator } from '../../ui/navigation/Navigator';
import { PageKey, useOnTop } from '../../ui/navigation/pageHooks';
import type { SentDrawing } from '../draw/GameDraw';
import { YourGamesPanel } from './YourGamesPanel';

/** Until the page above has slid into its place. */
const coverTime = 500;

interface AfterSendOverlayProps {
  readonly game: GameModel;
  readonly sent: SentDrawing;
}

/** A drawing for the opponent of a game of two is on its way; the next game is a tap away. */
export function AfterSendOverlay({
  game,
  sent: { drawing, picture, progress, drawingNumber },
}: AfterSendOverlayProps) {
  useEndWhenCovered();
  return (
    <SentOverlay
      label="Your drawing was sent to"
      recipient={game.opponentName}
      drawing={drawing}
      image={picture}
      progress={progress}
      onOkay={() => goHome(HomeTab.games, true)}
      below={drawingNumber > 1 ? (ref) => <YourGamesPanel ref={ref} autoOpen /> : undefined}
    />
  );
}

/** The next game has opened above: nobody comes back to a drawing that is sent. */
function useEndWhenCovered(): void {
  const page = useContext(PageKey);
  const isOnTop = useOnTop();
  useEffect(() => {
    if (!isOnTop && page !== undefined) return delayed(coverTime, () => appNavigator.remove(page));
  }, [isOnTop, page]);
}
