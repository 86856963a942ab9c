import { useEffect } from 'react';
import { EMPTY } from 'rxjs';
import { GameModel } from '../data/games/GameModel';
import { OwnPlayer } from '../registry/contracts/OwnPlayer';
import { service } from '../registry/services';
import { openDrawing } from '../services/games/openDrawing';
import { delayed } from '../state/waits';
import { useBackHandler } from '../ui/navigation/pageHooks';
import { VersusPlayers } from './VersusPlayers';

/** Milliseconds. Long enough to read that an opponent is being searched. */
const searchTime = 2000;

/** Leads to the word selection of a random match. The player draws first; the opponent is found after that. */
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
