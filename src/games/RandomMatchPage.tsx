import { useEffect } from 'react';
import { EMPTY } from 'rxjs';
import { GameModel } from '../data/games/GameModel';
import { OwnPlayer } from '../registry/contracts/OwnPlayer';
import { service } from '../registry/services';
import { openDrawing } from '../services/games/openDrawing';
import { delayed } from '../state/waits';
import { useBackHandler, useOnTop } from '../ui/navigation/pageHooks';
import { VersusPlayers } from './VersusPlayers';

/** Milliseconds. Long enough to read that an opponent is being searched. */
const searchTime = 2000;

/** Leads to the word selection of a random match. The player draws first; the opponent is found after that. */
export default function RandomMatchPage() {
  const isOnTop = useOnTop();
  useBackHandler(() => true);
  useEffect(() => {
    // A banner may have opened another page, which must not be replaced.
    if (!isOnTop) return;
    return delayed(searchTime, () => {
      const { playerId } = service(OwnPlayer);
      const game = new GameModel(playerId, undefined, () => EMPTY);
      openDrawing(game, true, true);
    });
  }, [isOnTop]);
  return <VersusPlayers opponentName="Searching..." />;
}
