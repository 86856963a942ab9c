import { useBloc } from '../state/useBloc';
import type { PageProps } from '../ui/navigation/Navigator';
import { useHolder } from '../ui/navigation/pageHooks';
import { LoadGameBloc } from './GameOpeningBloc';
import { GameOpeningView } from './GameOpeningView';
import { VersusPlayers } from './VersusPlayers';

/** Shows the versus screen, then opens the game's next turn. */
export default function LoadGamePage({ args: [game] }: PageProps<'/loadGame'>) {
  const bloc = useHolder(() => new LoadGameBloc(game));
  useBloc(game);
  return (
    <GameOpeningView bloc={bloc}>
      <VersusPlayers
        opponentId={game.opponentId}
        opponentName={game.opponentName}
        opponentLevel={game.opponentPlayer && (game.opponentPlayer.user.level ?? 0)}
      />
    </GameOpeningView>
  );
}
