import type { GameModel } from '../../data/games/GameModel';
import { SentOverlay } from '../../drawScreen/SentOverlay';
import { goHomeFromGame } from '../../services/home/homeNavigation';
import type { SentDrawing } from '../draw/GameDraw';
import { YourGamesPanel } from './YourGamesPanel';

interface AfterSendOverlayProps {
  readonly game: GameModel;
  readonly sent: SentDrawing;
}

/** Shown after a drawing for a game of two was sent. Offers the player's next games. */
export function AfterSendOverlay({
  game,
  sent: { drawing, picture, progress, drawingNumber },
}: AfterSendOverlayProps) {
  return (
    <SentOverlay
      label="Your drawing was sent to"
      recipient={game.opponentName}
      drawing={drawing}
      image={picture}
      progress={progress}
      onOkay={goHomeFromGame}
      below={drawingNumber > 1 ? (ref) => <YourGamesPanel ref={ref} autoOpen /> : undefined}
    />
  );
}
