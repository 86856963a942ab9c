import { playerDisplayName } from '../records/PlayerRecord';
import type { PageProps } from '../ui/navigation/Navigator';
import { useHolder } from '../ui/navigation/pageHooks';
import { CreateGameBloc } from './GameOpeningBloc';
import { GameOpeningView } from './GameOpeningView';
import { VersusPlayers } from './VersusPlayers';

/** Opens the game with a chosen opponent, or a new one. */
export default function CreateGamePage({ args: [opponent, source] }: PageProps<'/createGame'>) {
  const bloc = useHolder(() => new CreateGameBloc(opponent, source));
  const { user } = bloc.opponent;
  return (
    <GameOpeningView bloc={bloc}>
      <VersusPlayers
        opponentId={user.id}
        opponentName={playerDisplayName(bloc.opponent) || 'Player'}
        opponentLevel={user.level ?? 0}
      />
    </GameOpeningView>
  );
}
