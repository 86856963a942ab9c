import { useContext, useEffect } from 'react';
import type { GameModel } from '../../data/games/GameModel';
import { SentOverlay } from '../../drawScreen/SentOverlay';
import { goHome, HomeTab } from '../../services/home/homeNavigation';
import { delayed } from '../../state/waits';
import { appNavigator } from '../../ui/navigation/Navigator';
import { PageKey, useOnTop } from '../../ui/navigation/pageHooks';
import type { SentDrawing } from '../draw/GameDraw';
import { YourGamesPanel } from './YourGamesPanel';

/** Milliseconds until the page above has covered this one. */
const coverTime = 500;

interface AfterSendOverlayProps {
  readonly game: GameModel;
  readonly sent: SentDrawing;
}

/** Shown after a drawing for a game of two was sent. Offers the player's next games. */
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

/** Removes this page when the next game has opened above it, so that Back doesn't lead to a sent drawing. */
function useEndWhenCovered(): void {
  const page = useContext(PageKey);
  const isOnTop = useOnTop();
  useEffect(() => {
    if (!isOnTop && page !== undefined) return delayed(coverTime, () => appNavigator.remove(page));
  }, [isOnTop, page]);
}
