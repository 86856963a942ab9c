import { useEffect } from 'react';
import { EMPTY } from 'rxjs';
import { GameModel } from '../data/games/GameModel';
import { OwnPlayer } from '../registry/contracts/OwnPlayer';
import { service } from '../registry/services';
import { openDrawing } from '../services/games/gameNavigation';
import { delayed } from '../state/waits';
import { useBackHandler } from '../ui/navigation/pageHooks';
import { VersusPlayers } from './VersusPlayers';

/** Long enough to see that somebody is being looked for. */
const searchTime = 2000;

/** The player draws first and is matched afterwards: the way to a word for a game without an opponent yet. */
export default function RandomMatchPage() {
  useBackHandler(() => true);
  useEffect(
    () =>
      delayed(searchTime, () => {
        const { playerId } = service(OwnPlayer);
        const game = new GameModel(playerId, undefined, () => EMPTY);
        openDrawing(game, true, true);
      }),
    [],
  );
  return <VersusPlayers opponentName="Searching..." />;
}
